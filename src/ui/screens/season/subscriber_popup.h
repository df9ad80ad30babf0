/*
 * Declares the two pro pass popups and the functions that create them. Each view is made by its
 * static Create and then filled by Setup, in this order, because Create sets the references that
 * Setup uses. Only the subscriber popup has a controller class of its own, since it has a button
 * to handle and a showing to report.
 */
#pragma once

#include "ui/screens/season/pass_popup.h"

namespace ui {

// Shows everything that the pro pass includes: its perks and all its prizes.
class BattlePassInfoPopupView : public BattlePassPopupView {
 public:
  static BattlePassInfoPopupView& Create();
  void Setup(const metagame::PremiumPerksConfig& perks, const metagame::RewardsSummary& rewards);

 private:
  core::Ref<RectTransform> _prizes;
  core::Ref<BattlePassPerksSummaryView> _perks;
  core::Ref<BattlePassRewardsSummaryView> _rewards;
};

// Tells players with the pro pass that a season begins or ends.
class BattlePassSubscriberPopupView : public BattlePassPopupView {
 public:
  static BattlePassSubscriberPopupView& Create(std::string_view buttonKey);
  // Raised by the popup's button; the controller answers by closing.
  core::Event<> ContinueClicked;
  void Setup(const metagame::PremiumPerksConfig& perks);

 private:
  core::Ref<BattlePassPerksSummaryView> _perks;
};

// Picks button, message and analytics type by the occasion, which stays fixed for the popup's
// life.
class BattlePassSubscriberPopupViewController final
    : public BattlePassPopupViewController<BattlePassSubscriberPopupView> {
 public:
  enum class Occasion : uint8_t { SeasonStart, SeasonEnd };
  BattlePassSubscriberPopupViewController(const Services& services, Season season, std::string location,
                                          Occasion occasion);

  void Destroy() override;

 protected:
  void Present() override;

 private:
  BattlePassSubscriptionPopupType Type() const;
  void Continue() { Close(); }

  const std::string _location;
  const Occasion _occasion;
  // True between a reported show and the matching close.
  bool _isReported = false;
};

std::shared_ptr<BattlePassPopupViewController<BattlePassInfoPopupView>>
CreateBattlePassInfoPopupViewController(const Services& services,
                                        std::shared_ptr<metagame::PlayerSeason> season);
std::shared_ptr<BattlePassSubscriberPopupViewController> CreateBattlePassSubscriberPopupViewController(
    const Services& services, std::string location,
    BattlePassSubscriberPopupViewController::Occasion occasion);

}  // namespace ui
