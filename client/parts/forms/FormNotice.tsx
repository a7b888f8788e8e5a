/** How a form's last action went. */
export type FormNotice = { readonly ok: boolean; readonly text: string };

export const FormNoticeLine = ({ notice }: { notice: FormNotice | null }) =>
  notice && (
    <p className={notice.ok ? 'hint ok' : 'hint error'} role={notice.ok ? 'status' : 'alert'}>
      {notice.text}
    </p>
  );
