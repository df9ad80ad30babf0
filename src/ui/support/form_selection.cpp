/*
 * Lets the player pick a category of ticket and answer its fields, and keeps the SDK's next ticket
 * in step. The view builds widgets and raises FormChosen and FieldChanged; the model listens to
 * both and writes the form id, required fields and answers to the SDK. While forms are enabled,
 * opening the ticket window starts over with the first one. Choosing a form removes the previous
 * form's answers, enters the new defaults and then rebuilds the widgets. Indexes in the dropdown
 * match those in the model's _forms, so both must keep the same order.
 */
#include "ui/support/form_selection.h"

#include "engine/core/log.h"
#include "engine/device/address_opener.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/support/dropdown_field.h"
#include "ui/theme/widgets.h"

namespace support {

namespace theme = ui::theme;

static std::string LocalizedTextOf(const std::string& key) { return ui::Localizer::Localize(key).Text; }

static core::SceneObject& AddColumn(core::Transform& parent, std::string name, float spacing) {
  core::SceneObject& column = ui::RectTransform::Create(std::move(name), &parent).GetObject();
  column.Add<ui::Column>(ui::StackStyle{.spacing = spacing, .stretch = true});
  return column;
}

ZendeskFormSelectionView& ZendeskFormSelectionView::Create(core::Transform& parent) {
  core::SceneObject& object = AddColumn(parent, "FormSelection", 20);
  object.SetActive(false);
  auto& view = object.Add<ZendeskFormSelectionView>();
  core::Transform& column = object.GetTransform();
  theme::CreateText(column, LocalizedTextOf("usdk_form_label"), theme::Strong(theme::Ink, 38).Wrapped());
  view._forms = &DropdownField::Create(column, "category");
  // Stays locked until SetCanSelectForm(true), which the model's LockForm(false) calls.
  view._forms->SetInteractible(false);
  // Must remain the first connection: SetFields keeps this one and drops the rest.
  view._connections.push_back(
      view._forms->OnValueChanged.Add([&view](int32_t index) { view.FormChosen(index); }));
  view._validation = &theme::CreateText(column, LocalizedTextOf("usdk_required_field_label"),
                                        theme::Plain(theme::Rgb(0xD9303E)));
  const ui::Image& message = theme::CreatePanel(column, {}, theme::Row);
  message.GetObject().name = "FormMessage";
  message.GetObject().Add<ui::Row>(ui::StackStyle{.spacing = 24, .padding = ui::Padding::Sides(32, 24)});
  view._message = &theme::CreateText(message, "", theme::Plain(theme::Ink, 34).At(ui::Align::Left).Wrapped());
  // Leaves room for the link.
  view._message->GetRect().SetHints({.preferred = {10, -1}, .flexible = {1, -1}});
  view._link = &theme::CreateIconButton(message, "link");
  view._link->GetObject().name = "link";
  view._link->Clicked.Add<&ZendeskFormSelectionView::OpenLink>(&view);
  view._fields = &AddColumn(column, "fields", 20);
  return view;
}

void ZendeskFormSelectionView::SetForms(const std::vector<SupportForm>& forms) {
  std::vector<std::string> texts;
  for (const SupportForm& form : forms) texts.push_back(LocalizedTextOf(form.Label));
  _forms->SetOptions(texts);
}

void ZendeskFormSelectionView::SetCanSelectForm(bool can) { _forms->SetInteractible(can); }
void ZendeskFormSelectionView::SetChosen(int32_t index) { _forms->SetValue(index); }
void ZendeskFormSelectionView::ShowValidationPanel(bool show) { _validation->GetObject().SetActive(show); }

void ZendeskFormSelectionView::SetFormMessage(const std::string& text, const std::string& url) {
  _message->SetText(text);
  // The parent is the panel around the text, so the link disappears with it even if there is a
  // url.
  _message->GetTransform().Parent()->GetObject().SetActive(!text.empty());
  _link->GetObject().SetActive(!url.empty());
  _url = url;
}

void ZendeskFormSelectionView::OpenLink() { device::MakeAddressOpener()->Open(_url); }

void ZendeskFormSelectionView::SetFields(const std::vector<SupportField>& fields) {
  // Only the category's connection survives; the others belong to the fields destroyed below.
  _connections.resize(1);
  for (core::Transform& old : _fields->GetTransform().Children()) old.GetObject().Destroy();
  for (const SupportField& field : fields) AddField(field);
}

void ZendeskFormSelectionView::AddField(const SupportField& field) {
  core::Transform& column = AddColumn(_fields->GetTransform(), "field", 8).GetTransform();
  // The id is copied, because the widgets' callbacks outlive the reference to field.
  const auto tell = [this, id = field.Id](const Answer& answer) { FieldChanged(id, answer); };
  if (field.Type == FieldType::Dropdown) {
    // The first entry is the question itself: nothing is chosen yet.
    std::vector<std::string> texts{LocalizedTextOf(field.Label)};
    // Runs parallel to texts. With a single option of value "a", texts holds the question and the
    // label, values holds none and "a", and index 1 reports "a". Going back to index 0 withdraws
    // the answer.
    std::vector<Answer> values{std::nullopt};
    for (const auto& [value, label] : field.Options) {
      texts.push_back(LocalizedTextOf(label));
      values.emplace_back(value);
    }
    auto& dropdown = DropdownField::Create(column, "answer");
    dropdown.SetOptions(texts);
    _connections.push_back(dropdown.OnValueChanged.Add(
        [tell, values = std::move(values)](int32_t index) { tell(values.at(static_cast<size_t>(index))); }));
  } else {
    theme::CreateText(column, LocalizedTextOf(field.Label), theme::Strong(theme::Ink, 36).Wrapped());
    if (field.Type == FieldType::Checkbox) {
      ui::Toggle& toggle = theme::CreateSwitch(column);
      // Set before the connection is made, so the start state isn't reported; SetFormValue has
      // already entered the default.
      toggle.SetOn(false);
      _connections.push_back(toggle.Changed.Add([tell](bool on) { tell(on ? "true" : "false"); }));
    } else {
      ui::InputField& input = theme::CreateInputField(column, "");
      input.GetObject().name = "answer";
      input.severalLines = field.Type == FieldType::Multiline;
      // Each character is judged alone: Decimal accepts digits and dots, Numeric digits only, and
      // neither a minus sign.
      if (field.Type == FieldType::Numeric || field.Type == FieldType::Decimal)
        input.accepts = [isWhole = field.Type == FieldType::Numeric](char32_t c) {
          return (c >= '0' && c <= '9') || (c == '.' && !isWhole);
        };
      // Reports when editing ends, not at each key. An emptied input gives an empty text, not a
      // missing answer.
      _connections.push_back(input.Ended.Add([tell](const std::string& text) { tell(text); }));
    }
  }
  if (!field.Description.empty())
    theme::CreateText(column, LocalizedTextOf(field.Description), theme::Plain(theme::SoftInk, 30).Wrapped());
}

ZendeskFormSelectionModel::ZendeskFormSelectionModel(ISupportSdk& sdk, ZendeskFormSelectionView& view)
    : _sdk(&sdk), _view(&view) {
  view.FormChosen.Add<&ZendeskFormSelectionModel::SetFormValue>(this);
  view.FieldChanged.Add<&ZendeskFormSelectionModel::SetFieldValue>(this);
  sdk.SupportWindowChanged.Add<&ZendeskFormSelectionModel::OnWindowChanged>(this);
}

void ZendeskFormSelectionModel::Deselect() {
  if (!_selected) return;
  for (const SupportField& field : _selected->Fields) _sdk->RemoveInvisibleCustomField(field.Id);
  _selected = nullptr;
}

void ZendeskFormSelectionModel::SetFormOptions(std::vector<SupportForm> forms) {
  // Comes before the forms are replaced, as _selected points into _forms and its fields are still
  // needed to remove the answers.
  Deselect();
  _forms = std::move(forms);
  _view->SetForms(_forms);
}

void ZendeskFormSelectionModel::EnableForms() {
  _isEnabled = true;
  // Acts as if the window had just opened, so the panel shows at once and begins with the first
  // form.
  OnWindowChanged(true);
}

void ZendeskFormSelectionModel::DisableForms() {
  _isEnabled = false;
  OnWindowChanged(true);
}

void ZendeskFormSelectionModel::OnWindowChanged(bool open) {
  if (!open) return;
  _view->GetObject().SetActive(_isEnabled);
  if (!_isEnabled || _forms.empty()) return;
  // Setting the dropdown raises no event, so the model has to select the form itself.
  _view->SetChosen(0);
  SetFormValue(0);
}

void ZendeskFormSelectionModel::LockForm(bool locked) { _view->SetCanSelectForm(!locked); }

void ZendeskFormSelectionModel::SetFormValue(int32_t index) {
  // An index out of range keeps the current form and its answers.
  if (index < 0 || static_cast<size_t>(index) >= _forms.size()) {
    logging::Error("Failed to set form option. Index {index} is out of bounds of the array (size: {size})",
                   {index, _forms.size()});
    return;
  }
  // Forms can share fields, so the old answers must go first; removed later, they would take the
  // new form's defaults with them.
  Deselect();
  _selected = &_forms[static_cast<size_t>(index)];
  const bool canBeSent = _sdk->SetFormId(_selected->Id);
  std::vector<int64_t> required;
  for (const SupportField& field : _selected->Fields) {
    // The widgets report only changes, so a field that the player never touches needs its default
    // here.
    SetFieldValue(field.Id, field.DefaultValue());
    if (field.Required) required.push_back(field.Id);
  }
  _sdk->SetRequiredFields(std::move(required));
  _view->SetFields(_selected->Fields);
  // An empty message isn't looked up as a text key; it hides the panel.
  _view->SetFormMessage(_selected->Message.empty() ? "" : LocalizedTextOf(_selected->Message),
                        _selected->Url);
  _view->ShowValidationPanel(!canBeSent);
}

void ZendeskFormSelectionModel::SetFieldValue(int64_t id, const Answer& value) {
  _sdk->AddInvisibleCustomField(id, value);
}

}  // namespace support
