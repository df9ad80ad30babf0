#pragma once

#include "engine/core/ordered_map.h"

namespace json {
class Value;
}

namespace metagame {

// Another look of a character.
struct SkinConfig {
  std::string Id, EquippableItemId;  // EquippableItemId is the character
  std::string SkinLocalizationKey;
  int32_t SkinTier = 0;
  bool PurchaseTimeExpired = false;
  std::string PurchaseUnavailableMessage;
  std::string ProPassId;  // the season whose pro pass gives the skin; empty if none does

  // False for skins that are withdrawn or belong to a season's pass. Only prizes that name them give them.
  bool IsForEverybody() const { return !PurchaseTimeExpired && ProPassId.empty(); }

  static SkinConfig Default(std::string characterId);  // the character's own look, which isn't a skin
  static const SkinConfig& Null();                     // shown for unknown skins
};

// All skins, in the order of their document.
class SkinConfigCollection {
 public:
  using Skins = std::vector<const SkinConfig*>;

  SkinConfigCollection() = default;
  SkinConfigCollection(SkinConfigCollection&&) = default;  // pointers to skins stay valid
  SkinConfigCollection& operator=(SkinConfigCollection&&) = default;

  void UpdateConfig(const json::Value& data);

  bool HasSkin(std::string_view id) const { return _skins.contains(id); }
  const SkinConfig& GetSkinConfig(std::string_view id) const;  // logs unknown ids and returns Null for them
  const Skins& GetAllSkinsForCharacter(std::string_view characterId) const;
  const core::OrderedMap<std::string, SkinConfig>& GetConfigs() const { return _skins; }

 private:
  core::OrderedMap<std::string, SkinConfig> _skins;
  core::OrderedMap<std::string, Skins> _byCharacter;
};

}  // namespace metagame
