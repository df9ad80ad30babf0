/*
 * Builds the form for reporting a chat message, a player or a club, checks it and sends the
 * report. The type held by the subject variant decides the title, the widgets that are shown and
 * the kind of report. The view raises SendClicked once its own checks pass; the controller then
 * disables the button, reads the fields back and registers the report with a client. Success and
 * failure both end in a toast and the closing of the popup. The chosen reason also decides whether
 * an email address is required.
 */
#include "ui/screens/clubs/user_reports_popup.h"

#include "engine/core/format.h"
#include "engine/device/address_opener.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/reports/user_reports_client.h"
#include "platform/orvane_platform.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/option_row.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubs/club_bar.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/common/start_up_popups.h"

namespace ui {

using metagame::ReportReasonType;

namespace {

// The email length feeds both the validator and the hint below the field, so the two stay in step.
constexpr size_t kMinExplanationLength = 10, kMinEmailLength = 6;

// The position of a key becomes a ReportReasonType by a plain cast in OnReason(), so this order
// must follow the enum's values. The fifth key, at index 4, has to match ThreatToChild, because
// the controller treats that reason differently. A new reason needs a place in both.
constexpr std::string_view kReasonKeys[] = {"report_message_harassment",
                                            "report_message_hate_speech",
                                            "report_message_sexual_content",
                                            "report_message_threat_self_harm",
                                            "report_message_threat_to_child",
                                            "report_message_inappropriate_username",
                                            "report_message_spam"};

// Attaches the validator to the field's own object and returns it, so that the view can keep a ref
// and run the check when the player sends.
InputFieldMinLengthValidator& AddLeastLength(InputField& field, size_t length) {
  auto& validator = field.GetObject().Add<InputFieldMinLengthValidator>();
  validator.MinLength = length;
  return validator;
}

}  // namespace

UserReportsPopupView& UserReportsPopupView::Create(std::string_view titleKey) {
  auto& view = PopupView::Create<UserReportsPopupView>("UserReportsPopupView", titleKey);
  view.Panel().GetObject().Get<Column>()->SetStyle(
      {.spacing = 24, .padding = {64, 50, 64, HeaderHeight + 36}, .stretch = true});
  // Gives a widget the same least and preferred height, and lets its width stretch.
  const auto height = [](core::Behaviour& widget, float high) {
    theme::RectOf(widget).SetHints({.least = {-1, high}, .preferred = {-1, high}, .flexible = {1, -1}});
  };
  view._player = &PlayerRowView::Create(view.Panel());
  // The row only shows who is reported, so its button is switched off.
  view._player->GetObject().Get<AnimatedButton>()->SetInteractable(false);
  view._club = &ClubInfoBarView::Create(view.Panel());
  view._message = &view.AddText("", theme::Plain(theme::Ink, 38).Wrapped());
  // This text was written by another player, so tags in it are not to be interpreted.
  view._message->SetTags(false);

  OptionRow& reasons = OptionRow::Create(view.Panel(), "Reason", "report_reason");
  reasons.wrapsAround = true;
  std::vector<LocalizedString> options;
  for (const std::string_view key : kReasonKeys) options.push_back(Localizer::Localize(key));
  // Selects option 0, the harassment key. The listener is attached only afterwards, so the
  // controller isn't told of this first choice; its initial _currentType must therefore name the
  // same reason.
  reasons.Setup(std::move(options), 0);
  reasons.Changed.Add<&UserReportsPopupView::OnReason>(&view);

  view._explanation = &CreateTextField(view.Panel(), "Explanation", "report_explanation");
  view._explanation->text->SetWrap(TextStyle::Wrap::Early);
  height(*view._explanation, 190);
  view._explanationValidator = &AddLeastLength(*view._explanation, kMinExplanationLength);
  view._email = &CreateTextField(view.Panel(), "Email", "report_email");
  height(*view._email, 104);
  view._emailValidator = &AddLeastLength(*view._email, kMinEmailLength);
  view._emailIndicator = &view.AddText("", theme::Plain(theme::FaintInk, 30));

  RectTransform& terms = RectTransform::Create("Terms", &view.Panel());
  terms.SetHints({.least = {-1, theme::LeastTouch}, .preferred = {-1, theme::LeastTouch}});
  terms.GetObject().Add<Row>(StackStyle{.spacing = 20});
  view._checkbox =
      &theme::CreatePanel(terms, {72, 72}, Surface(core::Color::White, 18).Border(5, theme::FaintInk));
  view._checkbox->GetObject().name = "Accept";
  // Widens the area that reacts to touches beyond the drawn box.
  view._checkbox->touchMargin = 12;
  view._checkbox->GetObject().Add<AnimatedButton>().Clicked.Add<&UserReportsPopupView::ToggleTerms>(&view);
  view._checkmark = &theme::CreateIcon(*view._checkbox, "check", 56);
  view._checkmark->color = theme::GainInk;
  // Hidden at first, in agreement with _termsAccepted, which starts as false.
  view._checkmark->GetObject().SetActive(false);
  Text& link = CreateLocalizedText(terms, "report_terms", theme::Strong(theme::Rgb(0x1779E8), 36));
  // The text must take touches for its button to work. It is separate from the checkbox, so
  // opening the terms doesn't change the consent.
  link.takesTouches = true;
  link.GetRect().SetHints({.least = {-1, theme::LeastTouch}});
  link.GetObject().name = "ReadTerms";
  link.GetObject().Add<AnimatedButton>().Clicked.Add<&UserReportsPopupView::TermsClicked>(&view);

  view._send = &CreateTextButton(view.Panel(), "Send", "report_send", theme::ButtonStyle::Red);
  height(*view._send, theme::ButtonHeight);
  view._send->Clicked.Add<&UserReportsPopupView::Send>(&view);
  // Dereferences the email validator and the indicator, so it has to come after both are created.
  // The value fits the first reason, which requires an email address.
  view.SetEmailRequired(true);
  // A stray touch beside the form thus doesn't discard what was typed.
  view.CloseOnBackgroundTouch(false);
  // All three start hidden, and the Setup methods switch on what they need: the row and the text
  // for a message, the row for a player, the bar for a club. None of them hides the others again,
  // so a popup should be set up for a single subject.
  for (core::Behaviour* subject :
       std::initializer_list<core::Behaviour*>{view._player.Get(), view._club.Get(), view._message.Get()})
    subject->GetObject().SetActive(false);
  return view;
}

void UserReportsPopupView::SetupMessage(const Services& services, const metagame::ChatMessage& message,
                                        const std::string& clubName) {
  _player->GetObject().SetActive(true);
  // Leaves out the picture: its address was set by the message's author, whose server would learn who reads
  // the report.
  _player->Setup(services, {.Name = message.requestor.name,
                            .Details = LocalizedString(NameInSentence(clubName)),
                            .Score = core::FormatNumber(message.requestor.trophies, "n0")});
  _message->GetObject().SetActive(true);
  _message->SetText(message.message);
}

void UserReportsPopupView::SetupPlayer(const Services& services,
                                       const metagame::MetagamePlayerProfile& player) {
  _player->GetObject().SetActive(true);
  // A player without a club gets an empty details line; the test also keeps a null Club from being
  // dereferenced.
  _player->Setup(services, {.Name = player.Name,
                            .PictureUrl = player.ProviderUserPicURL,
                            .VipTier = player.VIPTier,
                            .Details = LocalizedString(player.Club ? NameInSentence(player.Club->Name) : ""),
                            .Score = core::FormatNumber(player.Trophies, "n0")});
}

void UserReportsPopupView::SetupClub(const metagame::Club& club, int32_t memberCapacity) {
  _club->GetObject().SetActive(true);
  _club->Setup(club, memberCapacity);
}

// Runs on each change of reason. The validator is reset first, so that a complaint raised under
// the previous reason doesn't linger; then the hint shows either the minimum of 6 characters or
// that the field is optional.
void UserReportsPopupView::SetEmailRequired(bool isRequired) {
  _emailIsRequired = isRequired;
  _emailValidator->RestoreFirstEditAndClear();
  if (isRequired)
    Localizer::ApplyLocalization(_emailIndicator.Get(), "characters_min", {kMinEmailLength});
  else
    Localizer::ApplyLocalization(_emailIndicator.Get(), "optional_field_label");
}

// The controller calls this with true before it registers a report, so that a second touch can't
// send the same report again.
void UserReportsPopupView::SetSending(bool isSending) { _send->SetInteractable(!isSending); }

void UserReportsPopupView::ToggleTerms() {
  _termsAccepted = !_termsAccepted;
  _checkmark->GetObject().SetActive(_termsAccepted);
  // Removes the red border that Send() sets when the consent is missing.
  _checkbox->surface.borderColor = theme::FaintInk;
}

void UserReportsPopupView::Send() {
  if (!_termsAccepted) _checkbox->surface.borderColor = theme::Tone::Red.dark;
  // The checks stop at the first failure. An explanation of 4 characters fails the minimum of 10,
  // so the email check isn't reached in that attempt. The consent comes last, so the fields can
  // show their errors even while the box is unticked. If the email is optional, its length isn't
  // checked, and whatever was typed is still sent along.
  if (_explanationValidator->CheckValidAndUpdateIndicators() &&
      (!_emailIsRequired || _emailValidator->CheckValidAndUpdateIndicators()) && _termsAccepted)
    SendClicked();
}

// The keys follow the order of the alternatives in ReportedSubject: index 0 is a message, 1 a
// player and 2 a club. Reordering the variant means reordering these too.
static std::string_view TitleOf(const ReportedSubject& subject) {
  static constexpr std::string_view keys[] = {"report_message_title", "user_reports_player_title",
                                              "user_reports_club_title"};
  return keys[subject.index()];
}

// The base class is initialised first, so TitleOf() reads the subject before it is moved into
// _subject. The body must use _subject, since the parameter has been moved from by then.
UserReportsPopupViewController::UserReportsPopupViewController(const Services& services,
                                                               ReportedSubject subject)
    : PopupViewController(UserReportsPopupView::Create(TitleOf(subject))),
      _services(services),
      _subject(std::move(subject)) {
  // This may be null, in which case a reported message is shown with an empty club name.
  const metagame::ClubSummary* const club = services->Caches->ClubCache->ClubSummary();
  if (const auto* message = std::get_if<metagame::ChatMessage>(&_subject))
    TView().SetupMessage(services, *message, club ? club->Name : "");
  else if (const auto* player = std::get_if<ReportedPlayer>(&_subject))
    TView().SetupPlayer(services, player->Profile);
  else
    TView().SetupClub(std::get<metagame::Club>(_subject), services->Configs->ClubsConfig->Capacity);
  TView().ReasonChanged.Add<&UserReportsPopupViewController::SetReportReasonType>(this);
  TView().SendClicked.Add<&UserReportsPopupViewController::OnSend>(this);
  TView().TermsClicked.Add<&UserReportsPopupViewController::OnTerms>(this);
}

std::shared_ptr<UserReportsPopupViewController> CreateUserReportsPopupViewController(
    const Services& services, ReportedSubject subject) {
  return core::Make<UserReportsPopupViewController>(services, std::move(subject));
}

// ThreatToChild is the one reason that makes the email optional. Switching from it to another
// reason makes the field required again.
void UserReportsPopupViewController::SetReportReasonType(ReportReasonType type) {
  _currentType = type;
  TView().SetEmailRequired(type != ReportReasonType::ThreatToChild);
}

// OpenPage() returns a callable, and the last pair of parentheses runs it at once.
void UserReportsPopupViewController::OnTerms() { OpenPage(device::MakeAddressOpener(), "terms")(); }

void UserReportsPopupViewController::OnSend() {
  // The answer can arrive after the popup is gone. The callback therefore holds its own copy of
  // the services for the toast, and closes the controller only if the ref still points to one.
  const auto end = [self = core::Ref<UserReportsPopupViewController>(this),
                    services = _services](bool isSent) {
    ShowToast(services, isSent ? "report_message_reported" : "report_message_failed_to_report");
    if (self) self->Close();
  };
  const auto platform = _services->OrvanePlatform;
  // Without a platform or its report service nothing can be sent, so the player gets the failure
  // toast at once and the popup closes.
  if (!platform || !platform->UserReport) return end(false);
  TView().SetSending(true);
  const std::function<void()> sent = [end] { end(true); }, failed = [end] { end(false); };
  metagame::UserReportsClient client(platform->UserReport);
  const std::string why = TView().Explanation(), email = TView().Email();
  if (const auto* message = std::get_if<metagame::ChatMessage>(&_subject)) {
    // Used as the success callback only, so a message whose report failed isn't marked in the club
    // cache. It captures the cache and the id by value and so doesn't depend on this controller
    // still existing.
    const auto hide = [sent, clubs = _services->Caches->ClubCache, id = message->id] {
      clubs->ReportMessage(id);
      sent();
    };
    client.RegisterMessageReport({message->requestor.publicId, message->message, message->id,
                                  message->timestamp, _currentType, why, email},
                                 hide, failed);
  } else if (const auto* player = std::get_if<ReportedPlayer>(&_subject)) {
    client.RegisterPlayerReport({player->PublicId, player->Profile.Name, _currentType, why, email}, sent,
                                failed);
  } else {
    // Relies on the variant having just three alternatives. A fourth would make std::get throw
    // here, and needs its own branch both here and in the constructor.
    const auto& club = std::get<metagame::Club>(_subject);
    client.RegisterClubReport({club.Id, club.Name, club.Description, club.Code(), _currentType, why, email},
                              sent, failed);
  }
}

}  // namespace ui
