#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "ui/kit/localization/language_info.h"
#include "ui/kit/localization/remote_assets_client.h"

namespace ui {

class ITokenFormatter;

// The id of English texts that call a racket's strings boosters. Texts that it lacks come from "en".
constexpr std::string_view kBoosterWording = "en-booster";

// The language that the game speaks. A program selects one before it shows its first text.
class Localization {
 public:
  static inline core::Event<> StringsLoaded;  // also raised for newer texts of the same language

  static const std::string& GetSelectedLanguageId();
  static const LanguageInfo* GetSelectedLanguageInfo();  // null when the game isn't offered in it
  static LanguageEnum GetSelectedLanguageEnum();
  static std::span<const LanguageInfo> GetSupportedLanguages();

  // Selects a language, remembers it as the player's choice and loads its texts. Without an id, loads the
  // language last selected. All is loaded when the call returns.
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
