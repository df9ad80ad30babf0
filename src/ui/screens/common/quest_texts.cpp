/*
 * Composes the texts of quests from localization keys. Both public functions insert the result of
 * Subject, which asks the quest for its parameter and turns that into readable text.
 */
#include "ui/screens/common/quest_texts.h"

#include "assets/factories/item_assets_factory.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/seasons/quest.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

// Returns the stroke, character or tour that the quest is about. Empty if there is none.
static std::string Subject(const metagame::Quest& quest, const Services& services) {
  const assets::ItemAssetsFactory& items = *services->ItemAssets;
  // The callback gives an empty name key for unknown items, so a missing item causes no null
  // access.
  const metagame::QuestParameter parameter = quest.GetParameter(
      *services->Configs->ItemsConfig, *services->Configs->SkinsConfig, [&](const std::string& itemId) {
        const auto item = items.Items().GetItemAssetById(itemId);
        return std::string(item ? item->ItemNameKey : "");
      });
  // Plain text serves only if there is no key. With an item, its name is inserted into the key's
  // text.
  std::string text = parameter.Text;
  if (!parameter.Key.empty())
    text = parameter.ItemId.empty()
               ? Localizer::Localize(parameter.Key).Text
               : Localizer::Localize(parameter.Key, {items.GetItemName(parameter.ItemId).Text}).Text;
  // Changes ASCII letters only, "forehand" to "Forehand"; the bytes of other UTF-8 letters stay
  // intact.
  if (!text.empty() && text[0] >= 'a' && text[0] <= 'z') text[0] -= 'a' - 'A';
  return text;
}

LocalizedString QuestName(const metagame::Quest& quest, const Services& services) {
  return Localizer::Localize(quest.NameKey(), {Subject(quest, services)});
}

LocalizedString QuestShortDescription(const metagame::Quest& quest, const Services& services) {
  const std::string key = quest.ShortDescriptionKey() + (quest.TargetScore == 1 ? "_singular" : "");
  std::string subject = Subject(quest, services);
  // Without a subject, the score is the first argument instead of the second, so translations must
  // number their placeholders accordingly.
  if (subject.empty()) return Localizer::Localize(key, {quest.TargetScore});
  if (quest.BaseTemplateId() == "ScorePointsWithStrokes")  // unlike names, strokes are in lower case
    subject = ToLower(LocalizedString(subject)).Text;
  return Localizer::Localize(key, {subject, quest.TargetScore});
}

}  // namespace ui
