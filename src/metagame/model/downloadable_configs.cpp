/*
 * Reads the names of the configuration documents from the content folder and flattens them into
 * one sequence. The field table ties each JSON key to a member, Load fills the struct through that
 * table, and GetAllConfigs puts the entries of the lists first and the single names after them. A
 * new member therefore needs an entry both in the table and in GetAllConfigs.
 */
#include "metagame/model/downloadable_configs.h"

#include "engine/core/fields.h"
#include "engine/core/folders.h"
#include "engine/core/text.h"

// The key is the member's own name, so renaming a member also changes the key that the JSON file
// must use.
#define NAME(Field) \
  { #Field, &R::Field }
FIELDS(metagame::DownloadableConfigs, NAME(TourConfigs), NAME(ItemConfigs), NAME(BagConfigs),
       NAME(AdsConfigs), NAME(SkinsConfigs), NAME(ShopConfig), NAME(LeaguesConfig), NAME(PacksConfig),
       NAME(BotsConfig), NAME(EventsConfig), NAME(AttributesConfig), NAME(QuestsConfig),
       NAME(PiggyBankConfig), NAME(RewardTrackConfig), NAME(PremiumConfig), NAME(ChampionBadgeConfig),
       NAME(ClubsConfig), NAME(ClubLeagueConfig), NAME(ClubSlamConfig), NAME(ChatConfig), NAME(PlayerConfig),
       NAME(MatchesConfig), NAME(MaxedCardTradeConfig), NAME(CheerUpBagConfig), NAME(BoostersConfig),
       NAME(CoinsPiggyBankConfig), NAME(SignatureMovesConfig), NAME(TokensConfig),
       NAME(DeckRecommendationConfig), NAME(PartyMatchConfig))
#undef NAME

namespace metagame {

DownloadableConfigs DownloadableConfigs::Load() {
  const char* name = "downloadable_configs.json";
  return json::Read<DownloadableConfigs>(json::ParseFile(core::Folders::Content() / name), json::Strict,
                                         name);
}

std::vector<std::string> DownloadableConfigs::GetAllConfigs() const {
  std::vector<std::string> names;
  for (const auto* list : {&TourConfigs, &ItemConfigs, &BagConfigs, &AdsConfigs})
    names.insert(names.end(), list->begin(), list->end());
  // This order is the order of the result and isn't that of the field table: ClubSlamConfig comes
  // before ClubLeagueConfig here. A blank name is left out, so the result can't be indexed by
  // member.
  for (const auto* name : {&SkinsConfigs,
                           &ShopConfig,
                           &LeaguesConfig,
                           &PacksConfig,
                           &BotsConfig,
                           &EventsConfig,
                           &AttributesConfig,
                           &QuestsConfig,
                           &PiggyBankConfig,
                           &RewardTrackConfig,
                           &PremiumConfig,
                           &ChampionBadgeConfig,
                           &ClubsConfig,
                           &ClubSlamConfig,
                           &ClubLeagueConfig,
                           &ChatConfig,
                           &PlayerConfig,
                           &MatchesConfig,
                           &MaxedCardTradeConfig,
                           &CheerUpBagConfig,
                           &BoostersConfig,
                           &CoinsPiggyBankConfig,
                           &SignatureMovesConfig,
                           &TokensConfig,
                           &DeckRecommendationConfig,
                           &PartyMatchConfig})
    if (!core::IsBlank(*name)) names.push_back(*name);
  return names;
}

}  // namespace metagame
