/*
 * Builds two popups on one hidden canvas, a help centre filled from a JSON file and a ticket form,
 * and posts tickets to the back end. Initialise creates the widgets and must run before the window
 * is opened, because the other window methods work on the references it stores. OpenHelpCenter
 * shows the canvas, ShowSupport swaps the two popups, and Close goes back to the help centre
 * before it hides the canvas. Send checks the form and hands the ticket as JSON to the coroutine
 * Deliver, which tries again while the server is busy. Events tell the owner about windows and
 * tickets.
 */
#include "ui/support/support_window.h"

#include "engine/core/environment.h"
#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/ordered_map.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "engine/http/http_client.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "foundation/client/keyboard_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace support {
namespace {

// The keys of a section's texts.
struct HelpSection {
  std::string title, answer;
};

}  // namespace
}  // namespace support

FIELDS(support::HelpSection, {"title", &R::title}, {"answer", &R::answer})

namespace support {

namespace theme = ui::theme;
using core::Preferences;

namespace {

// Send writes these preferences, ShowSupport reads them back through the getters, and
// ForgetIdentity deletes them. With other keys, the identity already kept on a device would no
// longer be found.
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

SupportWindow::SupportWindow() {
  _keys.ConsumesKeys = true;
  // The handler gets updated by the frame step that OpenHelpCenter adds, so the key does nothing
  // while the window is closed.
  _keys.EscapeKeyUp = [this] { GoBack(); };
}

SupportWindow::~SupportWindow() {
  // Empty if Initialise never ran.
  if (_canvas) _canvas->GetObject().Destroy();
}

void SupportWindow::Initialise(const SupportAccount&) {
  ui::Canvas& canvas = ui::Canvas::Create("Qel.Modules.CustomerSupport", kDepth);
  // Hidden while it is being filled; OpenHelpCenter shows it.
  canvas.GetObject().SetActive(false);
  _canvas = &canvas;
  ui::MirrorForLanguage(canvas);
  theme::CreatePanel(canvas, {}, theme::Backdrop).GetRect().Fill();

  const theme::PopupFrame help = theme::CreatePopup(canvas, TextOf("usdk_help_center"), 1640);
  _helpCenter = &help.panel.GetObject();
  _helpCenter->name = "HelpCenter";
  AddClose<&SupportWindow::Close>(help.panel, this);
  const auto [answers, sections] = theme::CreateScrollColumn(help.panel);
  theme::RectOf(answers).Fill(40, 230, 40, 180);
  const auto file = core::Folders::Content() / "help_center.json";
  const auto texts = json::Read<core::OrderedMap<std::string, HelpSection>>(json::ParseFile(file),
                                                                            json::Strict, file.string());
  for (const auto& [id, text] : texts) {
    ui::Image& section = theme::CreatePanel(sections, {}, theme::Row);
    section.GetObject().name = id;
    section.GetObject().Add<ui::Column>(
        ui::StackStyle{.spacing = 12, .padding = ui::Padding::Sides(32, 24), .stretch = true});
    ui::CreateLocalizedText(section, text.title, theme::Strong(theme::Ink, 48).At(ui::Align::Left));
    ui::CreateLocalizedText(section, text.answer, theme::Plain(theme::Ink).At(ui::Align::Left).Wrapped());
    // A key that isn't a number makes value() throw. That ends Initialise before InitialiseSuccess
    // is raised, so the caller has to catch it.
    _sections[core::ParseNumber<int64_t>(id).value()] = &section.GetObject();
  }
  ui::Button& contact = theme::CreateButton(help.panel, TextOf("usdk_contact_us"), theme::ButtonStyle::Green);
  contact.GetObject().name = "contact";
  theme::Pin(contact, {0.5f, 0}, {0, 130}, {560, theme::ButtonHeight});
  contact.Clicked.Add<&SupportWindow::OpenSupport>(this);

  const theme::PopupFrame ticket = theme::CreatePopup(canvas, TextOf("usdk_contact_us"), 1900);
  _support = &ticket.panel.GetObject();
  _support->name = "Support";
  // The help centre stays active and the ticket form starts inactive. ShowSupport relies on this,
  // since it takes the form's active state as the current state.
  _support->SetActive(false);
  AddClose<&SupportWindow::CloseSupportUI>(ticket.panel, this);
  const auto [view, content] = theme::CreateScrollColumn(ticket.panel);
  theme::RectOf(view).Fill(40, 40, 40, 180);
  view.GetObject().Add<foundation::KeyboardArea>().staticBottomOffset = 40;
  // The parent that TicketPanels hands out, so that panels made elsewhere can join the form.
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
  // Raised last, because a handler may call TicketPanels at once, and that dereferences _panels.
  InitialiseSuccess();
}

// An id without a section shows the whole help centre instead of an empty one. With sections 1, 2
// and 3, an id of 2 leaves just section 2 active, while 9 or no id activates all three. This also
// undoes the choice of an earlier call.
void SupportWindow::OpenHelpCenter(std::optional<int64_t> sectionId) {
  const bool isKnown = sectionId && _sections.contains(*sectionId);
  for (const auto& [id, section] : _sections) section->SetActive(!isKnown || id == *sectionId);
  _canvas->GetObject().SetActive(true);
  // This window must see the back key before the screens behind it do.
  _keysStep = core::Frame::Add(core::Phase::Input, "support's keys", [this] { _keys.Update(); });
  HelpCenterWindowChanged(true);
}

void SupportWindow::ShowSupport(bool show) {
  // Without a change no event is raised, so Close can call this whichever popup is showing.
  if (_support->IsActiveSelf() == show) return;
  _support->SetActive(show);
  _helpCenter->SetActive(!show);
  if (show) {
    // Name and email come from the preferences at each opening and replace unsent edits. The
    // message isn't touched, so a draft survives closing the form.
    _name->SetValue(GetUserName());
    _email->SetValue(GetUserEmail());
    _notice->SetText("");
  }
  SupportWindowChanged(show);
}

void SupportWindow::GoBack() { _support->IsActiveSelf() ? CloseSupportUI() : Close(); }

void SupportWindow::Close() {
  if (!_canvas || !_canvas->GetObject().IsActiveSelf()) return;
  _keysStep = {};
  // Must come before the canvas is hidden: listeners then hear that the ticket form closed before
  // the help centre did, and the next opening starts at the help centre.
  ShowSupport(false);
  _canvas->GetObject().SetActive(false);
  HelpCenterWindowChanged(false);
}

void SupportWindow::SetInvisibleCustomFields(const std::map<int64_t, std::string>& fields) {
  // Merges instead of replacing. Fields {1: a, 2: b} given {2: c} become {1: a, 2: c}.
  for (const auto& [id, value] : fields) _fields[id] = value;
}

bool SupportWindow::SetFormId(int64_t id) {
  // Stored even if it isn't positive; IsComplete then refuses the ticket.
  _formId = id;
  return id > 0;
}

std::string SupportWindow::GetUserName() const { return Preferences::GetText(kName); }
std::string SupportWindow::GetUserEmail() const { return Preferences::GetText(kEmail); }

void SupportWindow::ForgetIdentity() {
  Preferences::Delete(kName);
  Preferences::Delete(kEmail);
}

// A required field counts as answered if it has an entry whose text isn't blank. With 5 and 7
// required, 5 answered and 7 present without a value, the ticket is incomplete. No required fields
// means nothing more to check.
bool SupportWindow::IsComplete() const {
  const auto isAnswered = [&](int64_t id) {
    const auto found = _fields.find(id);
    return found != _fields.end() && found->second && !core::IsBlank(*found->second);
  };
  return _formId > 0 && !core::IsBlank(_name->Value()) && !core::IsBlank(_email->Value()) &&
         !core::IsBlank(_message->Value()) && std::ranges::all_of(_required, isAnswered);
}

void SupportWindow::Send() {
  if (_isSending) return;
  if (!IsComplete()) return _notice->SetText(TextOf("usdk_required_field_label"));
  TicketSubmissionRequest();
  // Kept before the outcome is known, so the form is prefilled next time even if this ticket
  // fails.
  Preferences::SetText(kName, _name->Value());
  Preferences::SetText(kEmail, _email->Value());
  json::Value fields = json::Object();
  // A field without a value is still sent, with an empty JSON value under its id.
  for (const auto& [id, answer] : _fields)
    fields.Set(std::to_string(id), answer ? json::Value(*answer) : json::Value());
  Deliver(json::Write(json::Object({{"form", _formId},
                                    {"name", _name->Value()},
                                    {"email", _email->Value()},
                                    {"message", _message->Value()},
                                    {"fields", fields}})))
      .Forget();
}

// Takes the ticket by value, since a coroutine can outlive its caller's arguments. The window may
// be destroyed during a wait, so from the first co_await until self is checked the code uses
// locals and no members.
core::Task<> SupportWindow::Deliver(std::string ticket) {
  const core::Ref<SupportWindow> self = this;
  _isSending = true;
  _notice->SetText("");
  // Compared after the answer, to clear the message only if it is still the one that was sent.
  const std::string message = _message->Value();
  http::Request request{.url = core::Environment::At("platform").Url() + "/support/tickets",
                        .method = "POST",
                        .headers = {{"Content-Type", "application/json"}},
                        .body = std::move(ticket),
                        .timeout = 30};
  // While others at the player's address upload much, the back end refuses tickets for some seconds.
  constexpr int32_t busy = 503;
  constexpr double longestPause = 8;
  http::Response answer = co_await http::Send(request);
  // Pauses of 1, 2, 4 and 8 seconds allow four more attempts, five requests in all with 15 seconds
  // of waiting between them. An answer with another status ends the loop at once.
  for (double pause = 1; answer.status == busy && pause <= longestPause; pause *= 2) {
    co_await core::RealDelay(pause);
    answer = co_await http::Send(request);
  }
  if (!self) co_return;
  // Reset before the events below, so that a failed ticket can be sent again.
  _isSending = false;
  if (!answer.IsSuccess()) {  // the player's text stays, to be sent again
    _notice->SetText(TextOf("generic_request_error"));
    co_return TicketSubmissionFailed(answer.HasAnswer() ? "HTTP " + std::to_string(answer.status)
                                                        : answer.error);
  }
  if (_message->Value() == message) _message->SetValue("");  // else the player has written more
  _notice->SetText(TextOf("usdk_sent"));
  TicketSubmissionSuccess();
}

}  // namespace support
