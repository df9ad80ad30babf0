#pragma once

#include "metagame/clubs/metagame_club_client.h"
#include "metagame/model/clubs/club_badge.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/form_validation.h"
#include "ui/kit/localization/language_info.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedButton;
class OptionRow;

// The texts that say who may join a club.
struct ClubTypeView {
  using ClubType = metagame::ClubType;

  static ClubType ApplicationType(const metagame::ClubSummary& club);
  static std::string_view GetLocalizationKey(ClubType type);
  static std::string_view GetShortLocalizationKey(ClubType type);
};

// What leaders decide about their club.
struct ClubFormContent {
  std::string Name, Description;
  metagame::ClubBadge Badge;
  LanguageInfo Language;
  metagame::ClubType Type = metagame::ClubType::ApplicationRequired;
  int32_t MinPlayerTrophies = 0;

  static ClubFormContent Of(const metagame::Club& club);
  metagame::ClubSettings ToSettings() const;
};

// The form in which leaders edit a ClubFormContent, for new and existing clubs.
class ClubFormView : public core::Behaviour {
 public:
  static ClubFormView& Create(theme::Parent parent);  // as wide as a layout makes it

  core::Event<> BadgeClicked, LanguageClicked;
  core::Event<> SendClicked;  // raised only if the name is long enough

  struct Limits {
    int32_t NameMinLength = 0, NameMaxLength = 0, DescriptionMaxLength = 0;
    int32_t MaxTrophies = 0, TrophiesStep = 0;
  };
  void Setup(const ClubFormContent& content, const Limits& limits, const LocalizedString& send,
             bool canRename);
  const ClubFormContent& Content() const { return _content; }
  void SelectBadge(const metagame::ClubBadge& badge);
  void SelectLanguage(const LanguageInfo& language);
  void SetSending(bool isSending);  // meanwhile nothing can be changed or sent

 private:
  void OnUpdatedName(const std::string& text) { _content.Name = text; }
  void OnUpdatedDescription(const std::string& text) { _content.Description = text; }
  void OnType(int32_t option);
  void OnTrophies(int32_t option) { _content.MinPlayerTrophies = _trophies.at(size_t(option)); }
  void ValidateThenSendForm();

  ClubFormContent _content;
  bool _canRename = true;
  std::vector<int32_t> _trophies;  // the minimums to choose from
  core::Ref<Image> _badge;
  core::Ref<InputField> _name, _description;
  core::Ref<Text> _nameHint, _nameError, _descriptionHint, _language;
  core::Ref<OptionRow> _type, _minTrophies;
  core::Ref<AnimatedButton> _badgeButton, _languageButton, _send;
  FormValidator _validator;
};

// Returns the player's language as clubs store it, without variants in wording such as kBoosterWording.
LanguageInfo PlayersLanguage();
ClubFormView::Limits LimitsOfClubs(const Services& services);
// Lets the player choose the form's badge and language in popups over `screen`.
void ConnectFormPickers(ClubFormView& form, core::Ref<ViewController> screen, const Services& services);

}  // namespace ui
