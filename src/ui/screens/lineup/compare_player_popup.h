#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace match {
struct EndMatchConsumedBoosters;
struct PlayerGameplayProfile;
}  // namespace match
namespace metagame {
class Deck;
}

namespace ui {

class PlayerPictureView;

// A player in a match, and what they played with.
struct ComparedPlayer {
  std::string Name, PictureUrl;
  int32_t VipTier = 0;
  std::optional<int32_t> Trophies;  // none: they don't count here
  bool IsGrandTour = false;
  std::shared_ptr<const metagame::Deck> Deck;
  std::string BoosterId;                      // the booster that the player used; empty: none
  std::optional<int32_t> SignatureMoveLevel;  // none: the champion has no signature move
};

// Describes a player after a match in which they used up these boosters.
ComparedPlayer DescribePlayer(const Services& services, const match::PlayerGameplayProfile& player,
                              std::span<const match::EndMatchConsumedBoosters> boosters, int32_t trophies);

struct PlayerComparison {
  ComparedPlayer Player, Opponent;
  std::optional<bool> HasWon;                   // true if the local player has won; none if nobody has
  std::optional<std::array<int32_t, 2>> Score;  // the local player's first
  bool HasTournamentCap = false;                // all cards were capped at the same level
};

class ComparePlayerView : public PopupView {
 public:
  static ComparePlayerView& Create();

  void Setup(const Services& services, const PlayerComparison& comparison);
  void ShowOpponentsPicture(const Services& services, const ComparedPlayer& opponent);  // once it is loaded

 private:
  void AddScore(const PlayerComparison& comparison);
  PlayerPictureView& AddPlayer(RectTransform& row, const Services& services, const ComparedPlayer& player,
                               const ComparedPlayer& other, bool hasWon);

  core::Ref<PlayerPictureView> _opponentsPicture;
};

// Two players after their match, side by side: who won, with which champions, and what their lineups are
// worth.
std::shared_ptr<PopupViewController<ComparePlayerView>> CreateComparePlayerViewController(
    const Services& services, const PlayerComparison& comparison);

}  // namespace ui
