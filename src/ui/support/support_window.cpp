#include "ui/support/support_window.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace support {

namespace theme = ui::theme;
using core::Preferences;

namespace {

constexpr std::string_view kName = "Support.UserName", kEmail = "Support.UserEmail";
constexpr float kDepth = 9000;  // over all screens

std::string TextOf(std::string_view key) { return ui::Localizer::Localize(key).Text; }

template <auto Method, class Owner>
void AddClose(const ui::Image& panel, Owner* owner) {
  ui::Button& close = theme::CreateCloseButton(panel);
  close.GetObject().name = "close";
  close.Clicked.Add<Method>(owner);
}

}  // namespace

SupportWindow::~SupportWindow() {
  if (_canvas) _canvas->GetObject().Destroy();
}

void SupportWindow::Initialise(const SupportAccount&) {
  ui::Canvas& canvas = ui::Canvas::Create("Qel.Modules.CustomerSupport", kDepth);
  canvas.GetObject().SetActive(false);
  _canvas = &canvas;
  theme::CreatePanel(canvas, {}, theme::Backdrop).GetRect().Fill();

  const theme::PopupFrame help = theme::CreatePopup(canvas, TextOf("usdk_help_center"), 700);
  _helpCenter = &help.panel.GetObject();
  _helpCenter->name = "HelpCenter";
  AddClose<&SupportWindow::Close>(help.panel, this);
  theme::Place(theme::CreateText(help.panel, TextOf("usdk_message"), theme::Strong(theme::Ink, 52)), {0, 60},
               {880, 120});
  ui::Button& contact = theme::CreateButton(help.panel, TextOf("usdk_contact_us"), theme::ButtonStyle::Green);
  contact.GetObject().name = "contact";
  theme::Place(contact, {0, -180}, {560, theme::ButtonHeight});
  contact.Clicked.Add<&SupportWindow::OpenSupport>(this);

  const theme::PopupFrame ticket = theme::CreatePopup(canvas, TextOf("usdk_contact_us"), 1900);
  _support = &ticket.panel.GetObject();
  _support->name = "Support";
  _support->SetActive(false);
  AddClose<&SupportWindow::CloseSupportUI>(ticket.panel, this);
  const auto [view, content] = theme::CreateScrollColumn(ticket.panel);
  theme::RectOf(view).Fill(40, 40, 40, 180);
  _panels = &ui::RectTransform::Create("panels", &content);
  _panels->GetObject().Add<ui::Column>(ui::StackStyle{.spacing = theme::Gap, .stretch = true});
  const auto addInput = [&](std::string name, std::string_view hint) {
    ui::InputField& input = theme::CreateInputField(content, TextOf(hint));
    input.GetObject().name = std::move(name);
    return core::Ref<ui::InputField>(&input);
  };
  _name = addInput("name", "usdk_label_name");
  _email = addInput("email", "usdk_label_email");
  _message = addInput("message", "usdk_message");
  _message->severalLines = true;
  _notice = &theme::CreateText(content, "", theme::Plain(theme::Rgb(0xD9303E)));
  ui::Button& send = theme::CreateButton(content, TextOf("usdk_send"), theme::ButtonStyle::Green);
  send.GetObject().name = "send";
  send.Clicked.Add<&SupportWindow::Send>(this);
  InitialiseSuccess();
}

void SupportWindow::OpenHelpCenter(std::optional<int64_t>) {
  _canvas->GetObject().SetActive(true);
  HelpCenterWindowChanged(true);
}

void SupportWindow::ShowSupport(bool show) {
  if (_support->IsActiveSelf() == show) return;
  _support->SetActive(show);
  _helpCenter->SetActive(!show);
  if (show) {
    _name->SetValue(GetUserName());
    _email->SetValue(GetUserEmail());
    _notice->SetText("");
  }
  SupportWindowChanged(show);
}

void SupportWindow::Close() {
  ShowSupport(false);
  _canvas->GetObject().SetActive(false);
  HelpCenterWindowChanged(false);
}

void SupportWindow::SetInvisibleCustomFields(const std::map<int64_t, std::string>& fields) {
  for (const auto& [id, value] : fields) _fields[id] = value;
}

bool SupportWindow::SetFormId(int64_t id) {
  _formId = id;
  return id > 0;
}

std::string SupportWindow::GetUserName() const { return Preferences::GetText(kName); }
std::string SupportWindow::GetUserEmail() const { return Preferences::GetText(kEmail); }

void SupportWindow::ResetAnonymousIdentity() {
  Preferences::Delete(kName);
  Preferences::Delete(kEmail);
}

bool SupportWindow::IsComplete() const {
  const auto isAnswered = [&](int64_t id) {
    const auto found = _fields.find(id);
    return found != _fields.end() && found->second && !core::IsBlank(*found->second);
  };
  return _formId > 0 && !core::IsBlank(_name->Value()) && !core::IsBlank(_email->Value()) &&
         !core::IsBlank(_message->Value()) && std::ranges::all_of(_required, isAnswered);
}

void SupportWindow::Send() {
  if (!IsComplete()) return _notice->SetText(TextOf("usdk_required_field_label"));
  TicketSubmissionRequest();
  Preferences::SetText(kName, _name->Value());
  Preferences::SetText(kEmail, _email->Value());
  json::Value fields = json::Object();
  for (const auto& [id, answer] : _fields)
    fields.Set(std::to_string(id), answer ? json::Value(*answer) : json::Value());
  try {
    const auto file = core::Folders::Data() / "support_tickets.json";
    const auto before = core::ReadFile(file);
    json::Value tickets = before ? json::Parse(*before, file.string()) : json::Array();
    tickets.Add(json::Object({{"form", _formId},
                              {"name", _name->Value()},
                              {"email", _email->Value()},
                              {"message", _message->Value()},
                              {"fields", fields}}));
    core::ReplaceFile(file, json::Write(tickets, 2));
  } catch (const std::exception& error) {
    _notice->SetText(error.what());
    return TicketSubmissionFailed(error.what());
  }
  _message->SetValue("");
  _notice->SetText(TextOf("usdk_sent"));
  TicketSubmissionSuccess();
}

}  // namespace support
