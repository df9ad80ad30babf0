#pragma once

#include "engine/core/ordered_map.h"

namespace json {
class Value;
}

namespace metagame {

// Another look of a character.
struct SkinConfig {
  std::string Id, EquippableItemId;  // whose look it is
  std::string SkinLocalizationKey;
  int32_t SkinTier = 0;
  bool PurchaseTimeExpired = false;
  std::string PurchaseUnavailableMessage;
  std::string ProPassId;  // the season whose pro pass gives it; empty: none

  static SkinConfig Default(std::string characterId);  // his own look, which is no skin
  static const SkinConfig& Null();                     // what an unknown skin is shown as
};

// All skins, in the order of their document.
class SkinConfigCollection {
 public:
  using Skins = std::vector<const SkinConfig*>;

  SkinConfigCollection() = default;
  SkinConfigCollection(SkinConfigCollection&&) = default;  // skins stay where they are
  SkinConfigCollection& operator=(SkinConfigCollection&&) = default;

  void UpdateConfig(const json::Value& data);

  bool HasSkin(std::string_view id) const { return _skins.contains(id); }
  const SkinConfig& GetSkinConfig(
      std::string_view id) const;  // Null for an unknown one, and a line in the log
  const Skins& GetAllSkinsForCharacter(std::string_view characterId) const;
  const core::OrderedMap<std::string, SkinConfig>& GetConfigs() const { return _skins; }

 private:
  core::OrderedMap<std::string, SkinConfig> _skins;
  core::OrderedMap<std::string, Skins> _byCharacter;
};

}  // namespace metagame
