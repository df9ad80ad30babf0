#pragma once

#include "engine/core/task.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class ClubBadgeAndNameView;
class PlayerNameWithBadgeView;
class SignatureMoveIconView;
struct VipVisuals;

// What is shown of a player before a match.
struct MatchmakingPlayer {
  std::string Name;
  core::Task<std::shared_ptr<const VipVisuals>> Vip;  // none: not a VIP
  std::optional<int32_t> Trophies;                    // none: they don't count here
  bool IsGrandTour = false;
  std::string TitleKey;  // empty: no title
  bool ShowsClub = false;
  std::optional<match::ClubNameAndBadge> Club;
  int32_t Bet = 0;  // 0: no bet
  bool BetsGems = false;
  std::optional<int32_t> SignatureMoveLevel;
};

class MatchmakingPlayerView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{470, 212};
  static MatchmakingPlayerView& Create(theme::Parent parent, const theme::Tone& side);

  void Setup(const MatchmakingPlayer& player);
  void ShowNoSignatureMove();  // for when only the other player has one

 private:
  core::Ref<RectTransform> _upperRow, _lowerRow;  // above and below the title
  core::Ref<PlayerNameWithBadgeView> _playerNameWithBadgeView;
  core::Ref<Text> _playerTitle, _lbTrophies, _bet;
  core::Ref<Image> _imgTrophy, _coin;
  core::Ref<ClubBadgeAndNameView> _club;
  core::Ref<SignatureMoveIconView> _signatureMove;
};

}  // namespace ui
