#pragma once

#include "engine/core/task.h"
#include "engine/ui/canvas.h"
#include "foundation/client/key_input_handler.h"
#include "ui/support/support_sdk.h"

namespace ui {
class InputField;
class Text;
}  // namespace ui

namespace support {

// Stands in for the external support service, with plain windows of its own. The help centre's sections come
// from content/help_center.json; tickets go to the back end.
class SupportWindow final : public ISupportSdk {
 public:
  SupportWindow();
  ~SupportWindow() override;

  void Initialise(const SupportAccount&) override;
  void OpenHelpCenter(std::optional<int64_t> sectionId) override;
  void CloseSupportUI() override { ShowSupport(false); }
  ui::RectTransform& TicketPanels() override { return *_panels; }

  void SetInvisibleCustomFields(const std::map<int64_t, std::string>& fields) override;
  void AddInvisibleCustomField(int64_t id, const Answer& value) override { _fields[id] = value; }
  void RemoveInvisibleCustomField(int64_t id) override { _fields.erase(id); }
  bool SetFormId(int64_t id) override;
  void SetRequiredFields(std::vector<int64_t> ids) override { _required = std::move(ids); }

  const std::map<int64_t, Answer>& Fields() const { return _fields; }  // of the next ticket

  std::string GetUserName() const override;
  std::string GetUserEmail() const override;
  void ResetAnonymousIdentity() override { ForgetIdentity(); }
  static void ForgetIdentity();  // deletes the name and address that the device keeps, also without a window

 private:
  void ShowSupport(bool show);
  void OpenSupport() { ShowSupport(true); }
  void GoBack();  // from the ticket to the help centre, from there to the game
  void Close();
  void Send();
  core::Task<> Deliver(std::string ticket);
  bool IsComplete() const;

  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;  // set while the window is open
  core::Ref<ui::Canvas> _canvas;
  core::Ref<core::SceneObject> _helpCenter, _support;
  std::map<int64_t, core::Ref<core::SceneObject>> _sections;
  core::Ref<ui::RectTransform> _panels;
  core::Ref<ui::InputField> _name, _email, _message;
  core::Ref<ui::Text> _notice;
  std::map<int64_t, Answer> _fields;
  std::vector<int64_t> _required;
  int64_t _formId = -1;
  bool _isSending = false;
};

}  // namespace support
