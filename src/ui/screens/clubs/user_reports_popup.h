#pragma once

#include "metagame/model/clubs/chat_message.h"
#include "metagame/model/clubs/club.h"
#include "metagame/player/metagame_profile_client.h"
#include "metagame/reports/user_reports.h"
#include "ui/framework/client_services.h"
#include "ui/kit/form_validation.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class ClubInfoBarView;
class Image;
class OptionRow;
class PlayerRowView;

// The form of a report: a reason, an explanation, and an email address for the answer. The explanation and
// the consent to the terms are always required.
class UserReportsPopupView : public PopupView {
 public:
  static UserReportsPopupView& Create(std::string_view titleKey);

  core::Event<metagame::ReportReasonType> ReasonChanged;
  core::Event<> SendClicked;  // raised only if all required fields are filled in
  core::Event<> TermsClicked;

  void SetupMessage(const Services& services, const metagame::ChatMessage& message,
                    const std::string& clubName);
  void SetupPlayer(const Services& services, const metagame::MetagamePlayerProfile& player);
  void SetupClub(const metagame::Club& club, int32_t memberCapacity);
  void SetEmailRequired(bool isRequired);
  void SetSending(bool isSending);

  std::string Explanation() const { return _explanation->Value(); }
  std::string Email() const { return _email->Value(); }

 protected:
  void Update() override { StayAboveKeyboard(); }

 private:
  void OnReason(int32_t option) { ReasonChanged(metagame::ReportReasonType(option)); }
  void ToggleTerms();
  void Send();

  core::Ref<PlayerRowView> _player;
  core::Ref<ClubInfoBarView> _club;
  core::Ref<Text> _message, _emailIndicator;
  core::Ref<InputField> _explanation, _email;
  core::Ref<InputFieldMinLengthValidator> _explanationValidator, _emailValidator;
  core::Ref<Image> _checkbox, _checkmark;
  core::Ref<AnimatedButton> _send;
  bool _termsAccepted = false, _emailIsRequired = true;
};

struct ReportedPlayer {
  std::string PublicId;
  metagame::MetagamePlayerProfile Profile;
};
using ReportedSubject = std::variant<metagame::ChatMessage, ReportedPlayer, metagame::Club>;

// Reports a message, a player or a club to the moderators. The player no longer sees a message that they have
// reported.
class UserReportsPopupViewController final : public PopupViewController<UserReportsPopupView> {
 public:
  UserReportsPopupViewController(const Services& services, ReportedSubject subject);

 private:
  void SetReportReasonType(metagame::ReportReasonType type);
  void OnSend();
  void OnTerms();

  const Services _services;
  const ReportedSubject _subject;
  metagame::ReportReasonType _currentType = metagame::ReportReasonType::Harassment;
};

std::shared_ptr<UserReportsPopupViewController> CreateUserReportsPopupViewController(const Services& services,
                                                                                     ReportedSubject subject);

}  // namespace ui
