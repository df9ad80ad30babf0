#pragma once

#include "ui/kit/popup/popup.h"
#include "ui/screens/clubcontest/slam_lineup.h"

namespace ui {

class ClubSlamSelectLineupPopupView : public PopupView {
 public:
  static ClubSlamSelectLineupPopupView& Create();

  core::Event<> ConfirmClicked;

  ClubSlamCharacterBarView& Bar() const { return *_bar; }
  CharacterDetailsView& Details() const { return *_details; }

 private:
  core::Ref<ClubSlamCharacterBarView> _bar;
  core::Ref<CharacterDetailsView> _details;
};

// Chooses the champion who plays on a court. The back end learns of the choice with the match.
class ClubSlamSelectLineupPopupViewController final
    : public PopupViewController<ClubSlamSelectLineupPopupView> {
 public:
  ClubSlamSelectLineupPopupViewController(const Services& services, metagame::ClubSlamCourt court);

 protected:
  void Present() override;
  void Dismiss() override { _observing.clear(); }

 private:
  void Refresh();
  void OnCharacter(int32_t position);
  void OnConfirm() { Close(); }

  const Services _services;
  const std::shared_ptr<SlamLineup> _lineup;
  std::vector<core::Connection> _observing;
};

}  // namespace ui
