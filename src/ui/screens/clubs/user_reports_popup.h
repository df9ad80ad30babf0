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

// Why, and who wants to know what becomes of it. The explanation and the terms are for everybody.
class UserReportsPopupView : public PopupView {
 public:
  static UserReportsPopupView& Create(std::string_view titleKey);

  core::Event<metagame::ReportReasonType> ReasonChanged;
  core::Event<> SendClicked;  // with all that is needed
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

// Tells the moderators about a message, a player or a club. He doesn't see the message any more.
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
