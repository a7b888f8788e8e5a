/*
 * Lays out fixed samples of chat messages and of the message composer in the situations they can
 * be in. Nothing here holds state or handles a click: each situation is written straight into the
 * markup through classes such as is-hover and is-focused, or through props such as disabled. The
 * samples build on the shared controls and on people from people.ts, while the surrounding
 * structure is plain markup that relies on the chat style sheets KitPage loads.
 */
import { ArrowUp, ChevronDown, Ellipsis, Forward, Paperclip, Reply, Smile, SmilePlus, X } from 'lucide-react';
import { Divider } from '../chat/Divider.tsx';
import { Reaction } from '../chat/Reaction.tsx';
import { Button } from '../controls/Button.tsx';
import { Field } from '../controls/Field.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { TypingDots } from '../marks/LiveSigns.tsx';
import { Progress } from '../marks/Progress.tsx';
import { Tag } from '../marks/Tag.tsx';
import { Avatar } from '../people/Avatar.tsx';
import { kofi, maya, picture, sam } from './people.ts';
import { Section } from './Section.tsx';

/**
 * Four messages show the variants side by side. A message that opens a group has the class
 * "first", an avatar and a name line; the grouped one leaves these out and puts its time in a
 * gutter instead. Both hovered samples carry is-hover, so they look hovered without a pointer. In
 * the mention, the author's colour travels as the custom property --role on the name. The edited
 * message uses defaultValue, so its text can be changed, but nothing reads it.
 */
export const Messages = () => (
  <Section title="Message states" wide>
    <article className="message first is-hover">
      <Avatar {...maya} />
      <div>
        <div className="who">
          <b>Maya</b>
          <time>7:02 PM</time>
          <Tag>📌 Pinned</Tag>
        </div>
        <p className="text">Hovered, with the action bar.</p>
      </div>
      <div className="float action-bar">
        {['👍', '❤️', '😂', '🎉'].map(emoji => (
          <IconButton key={emoji} label={`React with ${emoji}`}>
            {emoji}
          </IconButton>
        ))}
        <IconButton label="Add reaction">
          <SmilePlus />
        </IconButton>
        <IconButton label="Reply">
          <Reply />
        </IconButton>
        <IconButton label="Forward">
          <Forward />
        </IconButton>
        <IconButton label="More">
          <Ellipsis />
        </IconButton>
      </div>
    </article>
    <article className="message is-hover">
      <time className="gutter">7:03</time>
      <p className="text">A grouped line shows its time on hover.</p>
    </article>
    <Divider unread>NEW</Divider>
    <article className="message first mention">
      <Avatar {...kofi} />
      <div>
        <div className="who">
          <b className="ink" style={{ '--role': '#8a76cf' }}>
            Kofi
          </b>
          <time>7:06 PM</time>
        </div>
        <p className="text">
          <span className="mentioned">@sam</span> a mention is lit from the left.
        </p>
        <div className="reacts">
          <Reaction emoji="🧡" count={4} mine />
          <Reaction emoji="🎉" count={1} mine={false} />
        </div>
        <button type="button" className="thread">
          🧵 3 replies
        </button>
      </div>
    </article>
    <article className="message first">
      <Avatar {...sam} />
      <div>
        <div className="who">
          <b>Sam</b>
          <time>7:08 PM</time>
        </div>
        <Field
          aria-label="Edit message"
          defaultValue="Editing this one"
          hint="enter to save • esc to cancel"
          className="is-focused"
        />
      </div>
    </article>
  </Section>
);

/**
 * Kept as a constant because all three composers below start their bar with it. An element without
 * state can be placed many times, and React mounts a separate button for each place.
 */
const attach = (
  <IconButton label="Attach files">
    <Paperclip />
  </IconButton>
);
/**
 * Shared by the first and the last composer; the one with attachments leaves it out. Inside
 * Messages the same name is a map parameter holding a character, which hides this constant there.
 */
const emoji = (
  <IconButton label="Emoji">
    <Smile />
  </IconButton>
);

/**
 * Three composers stand for empty, with attachments, and replying. Their text areas are
 * uncontrolled, so typing works but changes nothing around them: Send stays disabled in the first
 * and enabled in the last, whatever they contain. The tray pairs a finished attachment, which has
 * a remove button, with one still uploading, which has a progress mark in that place.
 */
export const Composer = () => (
  <Section title="Composer">
    <div className="composer">
      <div className="bar">
        {attach}
        <textarea rows={1} placeholder="Message #the-sofa" aria-label="Message" />
        {emoji}
        <IconButton label="Send" disabled>
          <ArrowUp />
        </IconButton>
      </div>
    </div>
    <button type="button" className="float jump">
      Jump to Present <ChevronDown className="icon-small" />
    </button>
    <div className="composer">
      <div className="tray">
        <span className="attachment">
          <img src={picture('reading-corner.webp')} alt="" />
          <IconButton label="Remove den.png">
            <X className="icon-tiny" />
          </IconButton>
          <span className="caption">
            <span className="truncate">den.png</span> · 902 KB
          </span>
        </span>
        <span className="attachment">
          <img src={picture('lamp.webp')} alt="" />
          <Progress label="Uploading lamp.png" done={0.62} />
          <span className="caption">
            <span className="truncate">lamp.png</span> · 71 KB
          </span>
        </span>
      </div>
      <div className="bar">
        {attach}
        <textarea rows={1} placeholder="Add a comment (optional)" aria-label="Comment" />
        <Button kind="primary">Send</Button>
      </div>
    </div>
    <div className="typing">
      <TypingDots /> Jonas and Noor are typing
    </div>
    <div className="composer is-focused">
      <div className="replying-to">
        <span className="grow">
          Replying to <b>Maya</b>
        </span>
        <IconButton label="Cancel reply">
          <X className="icon-small" />
        </IconButton>
      </div>
      <div className="bar">
        {attach}
        <textarea rows={1} defaultValue="On my way" aria-label="Message" />
        {emoji}
        <IconButton label="Send" kind="primary">
          <ArrowUp />
        </IconButton>
      </div>
    </div>
  </Section>
);
