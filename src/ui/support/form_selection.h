#pragma once

#include "engine/core/scene_object.h"
#include "ui/support/support_forms.h"
#include "ui/support/support_sdk.h"

namespace ui {
class Button;
class Text;
}  // namespace ui

namespace support {

class DropdownField;

// Lets the player choose a category, and shows the fields for that category below.
class ZendeskFormSelectionView : public core::Behaviour {
 public:
  static ZendeskFormSelectionView& Create(core::Transform& parent);

  core::Event<int32_t> FormChosen;
  core::Event<int64_t, const Answer&> FieldChanged;

  void SetForms(const std::vector<SupportForm>& forms);
  void SetFields(const std::vector<SupportField>& fields);
  void SetFormMessage(const std::string& text, const std::string& url);  // without text nothing shows
  void SetCanSelectForm(bool can);
  void SetChosen(int32_t index);
  void ShowValidationPanel(bool show);  // says that a category must be chosen

 private:
  void AddField(const SupportField& field);
  void OpenLink();

  core::Ref<DropdownField> _forms;
  core::Ref<ui::Text> _validation, _message;
  core::Ref<ui::Button> _link;
  std::string _url;
  core::Ref<core::SceneObject> _fields;
  std::vector<core::Connection> _connections;
};

// Puts the player's choice and answers into the next ticket.
class ZendeskFormSelectionModel : public core::Object {
 public:
  ZendeskFormSelectionModel(ISupportSdk& sdk, ZendeskFormSelectionView& view);

  void SetFormOptions(std::vector<SupportForm> forms);
  void EnableForms();
  void DisableForms();  // hides them from the player
  void LockForm(bool locked);
  void SetFormValue(int32_t index);
  const SupportForm* SelectedForm() const { return _selected; }  // null: none yet

 private:
  void Deselect();  // also removes the form's answers
  void OnWindowChanged(bool open);
  void SetFieldValue(int64_t id, const Answer& value);

  const core::Ref<ISupportSdk> _sdk;
  const core::Ref<ZendeskFormSelectionView> _view;
  std::vector<SupportForm> _forms;
  const SupportForm* _selected = nullptr;
  bool _isEnabled = false;
};

}  // namespace support
