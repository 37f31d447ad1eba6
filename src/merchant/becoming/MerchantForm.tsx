/*
 * Lays out the personal and the company form from shared rows, date boxes and photo tiles. Each
 * field reads its value from the model's papers and writes through enterText, which stores a new
 * papers object, notifies the page and keeps the draft. The fields hold no state of their own, so
 * what they show is what will be checked and sent. The section title, photo field and example link
 * are also exported for other forms.
 */
import { CircleHelp } from 'lucide-react';
import type { ReactNode } from 'react';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { showDateTimePickerSheet } from '#/widgets/sheet/dateTimePickerSheet';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { openMerchantExamples } from '../routes';
import type { MerchantPapersModel } from './MerchantPapersModel';
import { IdCardTiles, MerchantPhotoTile } from './MerchantPhotoTile';
import styles from './merchantForm.module.css';
import { type TextName, type TextPart, textParts, writeDate } from './papers';

interface FormProps {
  model: MerchantPapersModel;
}

/** 31 years. ID cards are valid for up to twenty years, some for longer. */
const maxValidityMs = 977_616_000_000;

export function PersonalMerchantForm({ model }: FormProps) {
  return (
    <div className={styles.form}>
      <FormSection
        title={<SectionTitle action={<ExampleLink />}>请上传清晰完整的身份证正反面</SectionTitle>}
      >
        <IdCardTiles model={model} />
      </FormSection>
      <FormSection title={<SectionTitle>请填写个人基本信息</SectionTitle>} hasLines>
        <TextRow name="name" model={model} />
        <TextRow name="idCardNo" model={model} />
        <FormRow
          title="身份证有效期"
          value={
            <>
              <DateBox name="validFrom" label="有效期开始" model={model} />
              <span aria-hidden>-</span>
              <DateBox name="validUntil" label="有效期结束" model={model} />
            </>
          }
        />
      </FormSection>
      <FormSection title={<SectionTitle>请填写个人银行卡信息</SectionTitle>} hasLines>
        <TextRow name="bankNo" model={model} />
        <TextRow name="bankCellphone" model={model} />
      </FormSection>
    </div>
  );
}

/**
 * Serves every kind other than 'personal'. The legal person's ID card goes into the same portrait
 * and emblem entries that the personal form uses, while the name and number have text entries of
 * their own.
 */
export function CompanyMerchantForm({ model }: FormProps) {
  return (
    <div className={styles.form}>
      <FormSection title={<SectionTitle>请填写企业信息</SectionTitle>} hasLines>
        <PhotoField label="上传企业营业执照：">
          <MerchantPhotoTile name="license" model={model} />
        </PhotoField>
        <TextRow name="payeeName" model={model} />
        <TextRow name="licenseNo" model={model} />
      </FormSection>
      <FormSection title={<SectionTitle>请填写企业法人信息</SectionTitle>} hasLines>
        <PhotoField label="上传法人身份证正反面：" action={<ExampleLink />}>
          <IdCardTiles model={model} />
        </PhotoField>
        <TextRow name="legalPersonName" model={model} />
        <TextRow name="legalPersonCellphone" model={model} />
        <TextRow name="legalPersonIdCardNo" model={model} />
      </FormSection>
      <FormSection title={<SectionTitle>请填写对公账户结算信息</SectionTitle>} hasLines>
        <TextRow name="bankAccountNo" model={model} />
        <TextRow name="bankChannelNo" model={model} />
      </FormSection>
      <FormSection title={<SectionTitle>请填写联系人信息</SectionTitle>} hasLines>
        <TextRow name="contactName" model={model} />
        <TextRow name="contactCellphone" model={model} />
      </FormSection>
    </div>
  );
}

interface SectionTitleProps {
  children: ReactNode;
  /**
   * Sections are marked as required with an asterisk unless this is set. It changes the mark only;
   * what may be missing is decided elsewhere.
   */
  isOptional?: boolean;
  action?: ReactNode;
}

export function SectionTitle({ children, isOptional, action }: SectionTitleProps) {
  return (
    <span className={styles.heading}>
      <span>
        {!isOptional && <span className={styles.needed}>*</span>}
        {children}
      </span>
      {action}
    </span>
  );
}

interface PhotoFieldProps {
  label: string;
  action?: ReactNode;
  children: ReactNode;
}

export function PhotoField({ label, action, children }: PhotoFieldProps) {
  return (
    <div className={styles.photoField}>
      <p>
        {label}
        {action}
      </p>
      {children}
    </div>
  );
}

export function ExampleLink() {
  return (
    <button type="button" className={styles.example} onClick={openMerchantExamples}>
      示例图片
      <CircleHelp size={14} aria-hidden />
    </button>
  );
}

/**
 * A row for one text entry. Title, hint, length limit, filter and keyboard all come from
 * textParts, so a new field needs an entry there and not a new component.
 */
function TextRow({ name, model }: FormProps & { name: TextName }) {
  const { title, hint, maxLength, isNumber, filter }: TextPart = textParts[name];
  const value = model.papers.texts[name];

  async function edit() {
    const text = await showTextInputSheet(title, {
      initialValue: value,
      hint,
      maxLength,
      filter,
      keyboardType: isNumber ? 'numeric' : 'text',
    });
    // Text that is undefined or blank leaves the old value in place: '  ' trims to '' and is
    // dropped, while ' 张三 ' is stored as '张三'. A filled row can therefore be replaced here but not
    // emptied.
    const entered = text?.trim();
    if (entered) model.enterText(name, entered);
  }

  return <FormRow title={title} value={value} hint={hint} onClick={edit} />;
}

/**
 * A button for one end of the validity period. Its placeholder is made from the last two
 * characters of the label, so '有效期开始' gives '开始日期'. A new label must end in two characters that
 * fit this pattern.
 */
function DateBox({ name, label, model }: FormProps & { name: TextName; label: string }) {
  const value = model.papers.texts[name];

  async function choose() {
    const now = new Date();
    // The added T00:00 makes the stored day parse as local midnight. A bare date such as
    // 2030-05-01 would parse as UTC and open the picker on 30 April in zones west of it. The upper
    // limit is 11,315 days from now, which is 31 × 365.
    const date = await showDateTimePickerSheet('date', '', {
      initialValue: value ? new Date(`${value}T00:00`) : now,
      max: new Date(now.getTime() + maxValidityMs),
    });
    // Without a picked date the entry keeps its value. The date is stored as text by writeDate,
    // and that text must stay parseable by the line above that adds the time.
    if (date) model.enterText(name, writeDate(date));
  }

  return (
    <button
      type="button"
      className={styles.date}
      aria-label={`${label} ${value ?? ''}`}
      onClick={choose}
    >
      {value ?? <span className={styles.hint}>{label.slice(-2)}日期</span>}
    </button>
  );
}
