/*
 * Builds the form for a club's settings and keeps what the player enters in one ClubFormContent.
 * Create makes the widgets and connects them to handlers that write single fields of that content,
 * and Setup must follow to supply values, limits and choices. The badge and language are chosen
 * outside the form: it only raises click events, which ConnectFormPickers answers with popups that
 * call SelectBadge and SelectLanguage. Pressing send raises SendClicked once the name has passed
 * validation, and the listener then reads Content.
 */
#include "ui/screens/clubs/club_form.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/text.h"
#include "engine/ui/layout.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/club_badge_view.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/option_row.h"
#include "ui/screens/clubs/badge_popup.h"
#include "ui/screens/clubs/region_popup.h"

namespace ui {

using metagame::ClubType;

// AutoApprove counts only while applications are allowed: a club with AllowApplication false and
// AutoApprove true is ApplicationClosed. ToSettings turns the type back into the two flags, and
// writes AutoApprove as false for a closed club.
ClubType ClubTypeView::ApplicationType(const metagame::ClubSummary& club) {
  if (!club.AllowApplication) return ClubType::ApplicationClosed;
  return club.AutoApprove ? ClubType::ApplicationOpen : ClubType::ApplicationRequired;
}

std::string_view ClubTypeView::GetLocalizationKey(ClubType type) {
  // Indexed by the value of ClubType, so the order must follow the enum. The assertion below
  // notices a missing text, but not two that are swapped.
  static constexpr std::string_view keys[] = {"club_application_type_any", "club_type_application_open",
                                              "club_type_application_required",
                                              "club_type_application_closed"};
  static_assert(std::size(keys) == core::MemberCount<ClubType>());
  return keys[size_t(type)];
}

// Only the open and required types have a shorter text; the others use the full one.
std::string_view ClubTypeView::GetShortLocalizationKey(ClubType type) {
  if (type == ClubType::ApplicationOpen) return "club_type_application_open_short";
  return type == ClubType::ApplicationRequired ? "club_type_application_required_short"
                                               : GetLocalizationKey(type);
}

ClubFormContent ClubFormContent::Of(const metagame::Club& club) {
  return {.Name = club.Name,
          .Description = club.Description,
          .Badge = metagame::ClubBadge(club.Badge),
          .Language = LanguageInfo::FromId(club.Language),
          .Type = ClubTypeView::ApplicationType(club),
          .MinPlayerTrophies = club.MinPlayerTrophies};
}

// Trims here rather than while the player types, so the form keeps the raw text and only the
// settings lose the outer spaces. Of the two flags, ApplicationOpen sets both, ApplicationRequired
// only AllowApplication, and ApplicationClosed neither.
metagame::ClubSettings ClubFormContent::ToSettings() const {
  return {.Name = std::string(core::Trim(Name)),
          .Description = std::string(core::Trim(Description)),
          .AllowApplication = Type != ClubType::ApplicationClosed,
          .AutoApprove = Type == ClubType::ApplicationOpen,
          .Badge = Badge.ToString(),
          .Language = Language.Id,
          .MinPlayerTrophies = MinPlayerTrophies};
}

ClubFormView& ClubFormView::Create(theme::Parent parent) {
  constexpr float badge = 190, nameHeight = 110, hintHeight = 52, description = 150;
  RectTransform& rect = RectTransform::Create("ClubForm", &parent.transform);
  rect.SetHints({.flexible = {1, -1}});
  rect.GetObject().Add<Column>(StackStyle{.spacing = 18, .align = 1, .stretch = true});
  auto& form = rect.GetObject().Add<ClubFormView>();
  // Adds a part of fixed height to the column, with the same least and preferred height.
  const auto section = [&](const char* name, float height) -> RectTransform& {
    RectTransform& made = RectTransform::Create(name, &rect);
    made.SetHints({.least = {-1, height}, .preferred = {-1, height}});
    return made;
  };
  // Makes an empty line of text 40 units high at the lower edge of its parent; Setup fills it in.
  // With a bottom of 12 it reaches from 12 to 52.
  const auto hint = [&](theme::Parent under, float bottom) {
    Text& text = theme::CreateText(under, "", theme::Plain(theme::FaintInk, 30).At(Align::Left));
    text.GetRect().SetAnchors({0, 0}, {1, 0});
    text.GetRect().SetOffsets({20, bottom}, {-20, bottom + 40});
    return &text;
  };

  RectTransform& head = section("Head", badge);
  Image& ground = theme::CreatePanel(head, {}, theme::Row);
  ground.GetObject().name = "Badge";
  form._badgeButton = &ground.GetObject().Add<AnimatedButton>();
  // Passes the click on as the form's own event, so the form needs to know nothing of the popup
  // that answers it.
  form._badgeButton->Clicked.Add<&ClubFormView::BadgeClicked>(&form);
  theme::Pin(ground, {0, 0.5f}, {badge / 2, 0}, {badge, badge});
  form._badge = &theme::CreateIcon(ground, "", badge - 30);
  Image& pen = theme::CreateIcon(theme::CreateBadge(ground, ""), "edit", 36);
  pen.GetTransform().Parent()->GetObject().Get<Image>()->surface.fill = theme::Tone::Blue.Fill();
  RectTransform& naming = RectTransform::Create("Naming", &head);
  naming.Fill(badge + 26, 0, 0, 0);
  form._name = &CreateTextField(naming, "Name", "club_name_label");
  form._name->GetTransform().SetAsFirst();
  theme::RectOf(*form._name).SetAnchors({0, 1}, {1, 1});
  // The field covers 14 to 124 units below the top of the 190 unit head. That leaves 66 units at
  // the bottom, enough for the hint, which ends at 52.
  theme::RectOf(*form._name).SetOffsets({0, -14 - nameHeight}, {0, -14});
  form._name->Changed.Add<&ClubFormView::OnUpdatedName>(&form);
  form._nameHint = hint(naming, 12);
  // Lies exactly over the hint and gets the same text in Setup, but in red. Showing it therefore
  // makes the rule about the length appear to change colour.
  form._nameError = hint(naming, 12);
  form._nameError->look.fill = theme::Tone::Red.dark;
  form._nameError->GetObject().name = "NameError";

  RectTransform& describing = section("Describing", description + hintHeight);
  form._description = &CreateTextField(describing, "Description", "club_description_label");
  theme::RectOf(*form._description).Fill(0, hintHeight, 0, 0);
  form._description->text->SetWrap(TextStyle::Wrap::Early);
  form._description->text->SetSize(38);
  form._description->Changed.Add<&ClubFormView::OnUpdatedDescription>(&form);
  form._descriptionHint = hint(describing, 4);

  Image& language = theme::CreatePanel(rect, {873, OptionRow::Height}, theme::Row);
  language.GetObject().name = "Language";
  form._languageButton = &language.GetObject().Add<AnimatedButton>();
  form._languageButton->Clicked.Add<&ClubFormView::LanguageClicked>(&form);
  CreateLocalizedText(language, "club_language_label", theme::Strong(theme::Ink, 40).At(Align::Left))
      .GetRect()
      .Fill(28, 0, 520, 0);
  form._language = &theme::CreateText(language, "", theme::Strong(theme::Ink, 40));
  theme::Pin(*form._language, {1, 0.5f}, {-260, 0}, {300, 90});
  theme::Pin(theme::CreateIcon(language, "edit", 54), {1, 0.5f}, {-68, 0}, {54, 54}).color = theme::SoftInk;

  form._type = &OptionRow::Create(rect, "Type", "club_type_label");
  form._type->wrapsAround = true;
  form._type->Changed.Add<&ClubFormView::OnType>(&form);
  form._minTrophies = &OptionRow::Create(rect, "MinTrophies", "club_min_trophies_label");
  form._minTrophies->Changed.Add<&ClubFormView::OnTrophies>(&form);

  RectTransform& foot = section("Foot", theme::ButtonHeight + 20);
  form._send = &CreateTextButton(foot, "Send", "", theme::ButtonStyle::Green);
  theme::Place(*form._send, {0, 0}, {640, theme::ButtonHeight});
  form._send->Clicked.Add<&ClubFormView::ValidateThenSendForm>(&form);
  // Sits on the name field's own object, where Setup looks it up again to change the minimum
  // length. The name is the only field that is validated before sending.
  auto& validator = form._name->GetObject().Add<InputFieldMinLengthValidator>();
  validator.ErrorIndicators = {&form._nameError->GetObject()};
  form._nameError->GetObject().SetActive(false);
  form._validator.Validators = {&validator};
  return form;
}

void ClubFormView::Setup(const ClubFormContent& content, const Limits& limits, const LocalizedString& send,
                         bool canRename) {
  _content = content;
  auto& validator = *_name->GetObject().Get<InputFieldMinLengthValidator>();
  validator.MinLength = canRename ? size_t(limits.NameMinLength) : 0;  // accepts a name that can't be changed
  validator.RestoreFirstEditAndClear();
  _name->limit = canRename ? size_t(limits.NameMaxLength) : 0;
  _description->limit = size_t(limits.DescriptionMaxLength);
  _name->SetValue(content.Name);
  // Must be set before the call of SetSending at the end, which decides by it whether the name can
  // be edited.
  _canRename = canRename;
  _description->SetValue(content.Description);
  _nameHint->GetObject().SetActive(canRename);
  for (const auto& text : {_nameHint, _nameError})
    Localizer::ApplyLocalization(text.Get(), "club_create_tab_name_validation_label",
                                 {limits.NameMinLength, limits.NameMaxLength});
  Localizer::ApplyLocalization(_descriptionHint.Get(), "club_create_tab_description_validation_label",
                               {limits.DescriptionMaxLength});
  SelectBadge(content.Badge);
  SelectLanguage(content.Language);

  std::vector<LocalizedString> types;
  // The order must match ClubType, because an option is the distance from ApplicationOpen:
  // ApplicationRequired becomes option 1, and OnType adds the offset again. The type for any club
  // is not offered, so content.Type must be one of these three.
  for (const ClubType type :
       {ClubType::ApplicationOpen, ClubType::ApplicationRequired, ClubType::ApplicationClosed})
    types.push_back(Localizer::Localize(ClubTypeView::GetLocalizationKey(type)));
  _type->Setup(std::move(types), int32_t(content.Type) - int32_t(ClubType::ApplicationOpen));

  // The club's current minimum can be kept, even if it lies between two steps.
  std::set<int32_t> choices{0, content.MinPlayerTrophies, limits.MaxTrophies};
  // A step of 0 would keep the loop below from ever ending.
  const int32_t step = std::max(limits.TrophiesStep, 1);
  // The set sorts the numbers and drops duplicates. With a maximum of 1000, a step of 300 and a
  // current minimum of 450, the choices are 0, 300, 450, 600, 900 and 1000.
  for (int32_t trophies = step; trophies < limits.MaxTrophies; trophies += step) choices.insert(trophies);
  _trophies.assign(choices.begin(), choices.end());
  std::vector<LocalizedString> trophies;
  for (const int32_t number : _trophies)
    trophies.push_back(number > 0 ? LocalizedString(std::to_string(number))
                                  : Localizer::Localize("club_min_trophies_any"));
  // The current minimum was put into the set above, so the search finds it; in the example it is
  // option 2. OnTrophies turns an option back into a number through _trophies, which must keep the
  // order of the texts.
  _minTrophies->Setup(std::move(trophies),
                      int32_t(std::ranges::find(_trophies, content.MinPlayerTrophies) - _trophies.begin()));
  Localizer::ApplyLocalization(&theme::CaptionOf(*_send), send);
  SetSending(false);
}

// Changes the content and the picture together. Setup calls it for the first badge, and the badge
// popup for each later choice.
void ClubFormView::SelectBadge(const metagame::ClubBadge& badge) {
  _content.Badge = badge;
  _badge->sprite = ClubBadgeAndNameView::FindSprite(badge.ToString());
}

void ClubFormView::SelectLanguage(const LanguageInfo& language) {
  _content.Language = language;
  _language->SetText(language.DisplayName);
}

// The name stays locked after sending too if it can't be changed, while the other controls follow
// isSending alone.
void ClubFormView::SetSending(bool isSending) {
  _name->SetInteractable(_canRename && !isSending);
  _description->SetInteractable(!isSending);
  for (const auto& button : {_badgeButton, _languageButton, _send}) button->SetInteractable(!isSending);
  for (const auto& row : {_type, _minTrophies}) row->SetActive(!isSending);
}

void ClubFormView::OnType(int32_t option) {
  _content.Type = ClubType(option + int32_t(ClubType::ApplicationOpen));
}

void ClubFormView::ValidateThenSendForm() {
  if (_validator.CheckValidAndUpdateIndicators()) SendClicked();
}

LanguageInfo PlayersLanguage() {
  const LanguageInfo* const offered = Localization::GetSelectedLanguageInfo();
  return offered ? *offered : LanguageInfo::FromId(Localization::GetSelectedLanguageId());
}

// The name and description limits come from the clubs config, the trophy limits from the remote
// configuration. The values are matched to the fields of Limits by position, and as all are
// integers, a wrong order would still compile.
ClubFormView::Limits LimitsOfClubs(const Services& services) {
  const metagame::MetagameClubsConfig& rules = *services->Configs->ClubsConfig;
  const auto& trophies = services->Configuration->RemoteConfiguration().ClubMaxTrophiesSettings;
  return {rules.NameMinLength, rules.NameMaxLength, rules.DescriptionMaxLength,
          trophies.maxOfMinimumTrophiesRequired, trophies.deltaTrophies};
}

// The handlers refer to the form directly and are handed to form.Own, while the services are
// copied into the badge handler. Each click creates a new popup. The language popup is opened
// without the choice of any language, since a club's settings name one.
void ConnectFormPickers(ClubFormView& form, core::Ref<ViewController> screen, const Services& services) {
  form.Own(form.BadgeClicked.Add([&form, screen, services] {
    const auto popup = CreateClubBadgePopupViewController(services);
    popup->ElementSelected.Add<&ClubFormView::SelectBadge>(&form);
    screen->PresentViewController(popup);
  }));
  form.Own(form.LanguageClicked.Add([&form, screen] {
    const auto popup = CreateClubRegionPopupViewController(/*allowsAny=*/false);
    popup->ElementSelected.Add<&ClubFormView::SelectLanguage>(&form);
    screen->PresentViewController(popup);
  }));
}

}  // namespace ui
