/*
 * Edits a club's phone number and Weixin number, each in a text sheet of its own. `ClubInfoForm`
 * loads the club and passes in the info together with its view model. Saving sends just the edited
 * field through that model, whose reload afterwards brings the current value back into the row.
 */
import { Page } from '#/widgets/controls/Page';
import { keepCellphone } from '#/widgets/input/copiedNumbers';
import { FormRow } from '#/widgets/row/FormRow';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { ClubInfoForm } from './ClubInfoForm';

/**
 * Heads the form section and both input sheets.
 */
const title = '俱乐部联系方式';

/** The contact details of a club's organiser. Both fields are optional. */
export default function ClubContactEditPage() {
  return (
    <Page title="管理俱乐部">
      <ClubInfoForm title={title} rows={2}>
        {({ cellphone, weixinId }, { save }) => (
          <>
            <FormRow
              title="手机号码"
              value={cellphone}
              hint="维护手机号"
              onClick={() =>
                showTextInputSheet(title, {
                  hint: '输入手机号',
                  keyboardType: 'numeric',
                  filter: keepCellphone,
                  initialValue: cellphone,
                  canBeEmpty: true,
                  // An unchanged number counts as saved without a request. An emptied field
                  // differs from a stored number, so it is sent as an empty text.
                  save: async (text) => text === cellphone || save({ cellphone: text }),
                })
              }
            />
            <FormRow
              title="微信号码"
              value={weixinId}
              hint="维护微信号"
              onClick={() =>
                showTextInputSheet(title, {
                  hint: '输入微信号',
                  initialValue: weixinId,
                  canBeEmpty: true,
                  // Sends this field alone, so an edit here does not carry the phone number along.
                  save: async (text) => text === weixinId || save({ weixinId: text }),
                })
              }
            />
          </>
        )}
      </ClubInfoForm>
    </Page>
  );
}
