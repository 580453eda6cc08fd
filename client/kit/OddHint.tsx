/** Stands under a field whose value may be meant, but is oftener mistyped. It keeps nobody from storing it. */
export const OddHint = ({ says }: { says: string | false | undefined }) =>
  says ? (
    <p role="status" class="font-medium text-sm text-warning">
      {says}.
    </p>
  ) : null
