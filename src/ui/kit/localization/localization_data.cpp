/*
 * Reads the settings on the first call of Get() and shares that one changeable object from then
 * on; without a stored JSON object, the struct's defaults apply.
 */
#include "ui/kit/localization/localization_data.h"

#include "engine/core/fields.h"
#include "foundation/modules/module_data.h"

FIELDS(ui::LocalizationData, {"englishLangId", &R::englishLangId},
       {"languageSpecificSupportEnabled", &R::languageSpecificSupportEnabled})

namespace ui {

LocalizationData& LocalizationData::Get() {
  static LocalizationData data = [] {
    const json::Value stored = foundation::LoadModuleData("LocalizationData");
    return stored.IsObject() ? json::Read<LocalizationData>(stored) : LocalizationData();
  }();
  return data;
}

}  // namespace ui
