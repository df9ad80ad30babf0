#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "ui/kit/localization/language_info.h"
#include "ui/kit/localization/remote_assets_client.h"

namespace ui {

class ITokenFormatter;

// English that calls strings boosters. What it lacks comes from "en".
constexpr std::string_view kBoosterWording = "en-booster";

// The language that the game speaks. A program selects one before it shows its first text.
class Localization {
 public:
  static inline core::Event<> StringsLoaded;  // also when a newer version of the same texts came

  static const std::string& GetSelectedLanguageId();
  static const LanguageInfo* GetSelectedLanguageInfo();  // null when the game isn't offered in it
  static LanguageEnum GetSelectedLanguageEnum();
  static std::span<const LanguageInfo> GetSupportedLanguages();

  // Loads the texts of a language, without one those of the language last selected. The player keeps it. All
  // is loaded when the call returns.
  static core::Task<> SetPreferredLanguageAsync(std::optional<std::string> languageId = std::nullopt,
                                                std::function<void()> onComplete = nullptr);

  // Looks for newer texts of the selected language and shows them at once. `onComplete` isn't called when the
  // language has changed meanwhile.
  static core::Task<> DownloadFromRemoteAssetsAsync(
      const RemoteAssetsClient& client, std::function<void(const RemoteAssetsClient::Outcome&)> onComplete,
      int32_t requestTimeout);

  static const ITokenFormatter& TokenFormatter();
  static void Reset();  // as in a fresh process; for tests
};

}  // namespace ui
