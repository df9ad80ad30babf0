#pragma once

#include "engine/core/vector.h"
#include "foundation/values/string_extensions.h"
#include "match/assembly/data/player_title.h"
#include "match/model/player_booster.h"
#include "match/model/player_item.h"
#include "match/model/team.h"
#include "match/simulation/config/attributes_wrapper.h"
#include "match/simulation/config/swipe_assist.h"

namespace match {

struct ServerSignatureMove {
  std::string SignatureMoveId;
  int32_t Level = 0;

  bool IsNull() const { return SignatureMoveId.empty() || foundation::IsEmptyUuid(SignatureMoveId); }
};

struct ClubNameAndBadge {
  std::string Name, Badge, Division;
};

// A player as a match knows them: who they are, what they play with and how good that makes them.
struct PlayerGameplayProfile {
  // The player id that clients receive for bots.
  static constexpr std::string_view BotId = "00000000-0000-0000-0000-000000000000";

  int16_t Id = 0;  // within the match
  std::string PlayerId;
  match::Team Team = match::Team::None;
  std::string Name, ProviderUserPicUrl;
  int32_t Trophies = 0, MaxTrophies = 0, NumberOfMatches = 0;
  std::optional<ClubNameAndBadge> Club;

  std::vector<PlayerItem> EquippedItems;
  std::string EquippedSkin;
  std::vector<PlayerBooster> Boosters;
  std::string ConsumablePackId;
  match::AttributesWrapper AttributesWrapper;
  ServerSignatureMove SignatureMove;
  match::SwipeAssist SwipeAssist;
  std::string BotSkill;

  int32_t HardCurrency = 0, VIPTier = 0;
  int32_t Mu = 0, Sigma = 0;  // the rating by which opponents are found
  PlayerTitle EquippedPlayerTitle;

  // Set only on servers.
  std::string PlayerPrivateId, AccessToken, TourId, PaymentMethod;
  std::vector<std::string> AbGroups;

  core::Vector3 P0_w;  // where the player stands at the first serve

  bool IsBot() const { return PlayerId == BotId || !BotSkill.empty(); }
};

}  // namespace match
