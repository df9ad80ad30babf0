#include "metagame/model/items/skin_config.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"

using json::Optional;

FIELDS(metagame::SkinConfig, {"name", &R::SkinLocalizationKey}, {"tier", &R::SkinTier, Optional},
       {"equippableItem", &R::EquippableItemId}, {"purchaseTimeExpired", &R::PurchaseTimeExpired, Optional},
       {"purchaseUnavailableMessage", &R::PurchaseUnavailableMessage, Optional},
       {"proPassId", &R::ProPassId, Optional})

namespace metagame {

SkinConfig SkinConfig::Default(std::string characterId) {
  return {
      .EquippableItemId = std::move(characterId), .SkinLocalizationKey = "default_skin_name", .SkinTier = 1};
}

const SkinConfig& SkinConfig::Null() {
  static const SkinConfig null{.SkinTier = -1};
  return null;
}

void SkinConfigCollection::UpdateConfig(const json::Value& data) {
  auto skins =
      json::Read<core::OrderedMap<std::string, SkinConfig>>(data.At("content"), json::Complete, "skins");
  _skins = std::move(skins);
  _byCharacter.clear();
  for (auto& [id, skin] : _skins) {
    skin.Id = id;
    _byCharacter[skin.EquippableItemId].push_back(&skin);
  }
}

const SkinConfig& SkinConfigCollection::GetSkinConfig(std::string_view id) const {
  if (const auto found = _skins.find(id); found != _skins.end()) return found->second;
  logging::Error("Error while getting SkinConfig for id = {skinId}", {id});
  return SkinConfig::Null();
}

const SkinConfigCollection::Skins& SkinConfigCollection::GetAllSkinsForCharacter(
    std::string_view characterId) const {
  static const Skins none;
  const auto found = _byCharacter.find(characterId);
  return found == _byCharacter.end() ? none : found->second;
}

}  // namespace metagame
