/*
 * Maps JSON documents to the player, pack and deck recommendation settings. The FIELDS tables tie
 * each JSON key to a member, and the UpdateConfig methods read a document's "content" through
 * them. A new object is built first and then replaces the old one as a whole, so values of an
 * earlier document are not merged into the new one.
 */
#include "metagame/model/player/metagame_player_config.h"

#include "engine/core/fields.h"

using json::Optional;

FIELDS(metagame::AppealsConfiguration, {"appealsURL", &R::AppealsURL, Optional})
FIELDS(metagame::MetagamePlayerConfig, {"initialDecksQty", &R::InitialDecksQty, Optional},
       {"maxFavoriteItems", &R::MaxFavoriteItems}, {"appeals", &R::AppealsConfiguration, Optional},
       {"pictureAccessToken", &R::PictureAccessToken, Optional})
FIELDS(metagame::NameChangeConfig, {"freeQuantity", &R::FreeNameChangeCount},
       {"hardCurrency", &R::NameChangeCost})
FIELDS(metagame::MetagamePacksConfig, {"nameChange", &R::NameChange, Optional})
FIELDS(metagame::MetagameDeckRecommendationConfig, {"notificationMinTour", &R::NotificationMinTour, Optional},
       {"statWeightsPerCharacter", &R::StatWeightsPerCharacter, Optional},
       {"staminaAgilityRatio", &R::StaminaAgilityRatio, Optional})

namespace metagame {

void MetagamePlayerConfig::UpdateConfig(const json::Value& data) {
  // Returning here keeps the current settings, whereas an assignment would replace them all.
  if (data["content"].IsNull()) return;
  *this = json::Read<MetagamePlayerConfig>(data["content"], json::Complete, "player");
}

void MetagamePacksConfig::UpdateConfig(const json::Value& data) {
  if (data["content"].IsNull()) return;
  *this = json::Read<MetagamePacksConfig>(data["content"], json::Complete, "packs");
}

void MetagameDeckRecommendationConfig::UpdateConfig(const json::Value& data) {
  if (data["content"].IsNull()) return;
  *this =
      json::Read<MetagameDeckRecommendationConfig>(data["content"], json::Complete, "deck_recommendation");
  // Has to follow the assignment, which brings in the new map. A character sent with an empty set
  // of weights is dropped, so a lookup finds no entry instead of one without weights.
  std::erase_if(StatWeightsPerCharacter, [](const auto& character) { return character.second.empty(); });
}

}  // namespace metagame
