/*
 * Downloads corrected texts, and tries again with growing pauses as long as the network fails. Any
 * other outcome ends the task at once.
 */
#include "app/client/text_updates.h"

#include "engine/core/delay.h"
#include "engine/core/environment.h"
#include "engine/core/text.h"
#include "foundation/device/build_info.h"
#include "ui/kit/localization/localization.h"

namespace app {

core::Task<> UpdateTexts() {
  using Client = ui::RemoteAssetsClient;
  constexpr int32_t secondsToAnswer = 3;
  // The wait doubles after each failure: 2, 4, 8, 16 and 32 seconds, so there are at most five
  // downloads.
  constexpr double firstWait = 2, longestWait = 32;
  const auto build = core::ParseNumber<int64_t>(foundation::BuildInfo::BuildNumber());
  // A build number that can't be parsed counts as the largest possible one.
  const Client client(core::Environment::At("objectStorage").Url() + "/texts", "court-fall",
                      build.value_or(INT64_MAX));
  for (double wait = firstWait; wait <= longestWait; wait *= 2) {
    auto status = Client::LocalizationStatus::Latest;
    // Writes into a local of this coroutine, which stays alive while the download is awaited. If
    // it isn't called, the status stays Latest and the loop ends.
    std::function<void(const Client::Outcome&)> onComplete = [&status](const Client::Outcome& outcome) {
      status = outcome.status;
    };
    co_await ui::Localization::DownloadFromRemoteAssetsAsync(client, onComplete, secondsToAnswer);
    if (status != Client::LocalizationStatus::NetworkError) co_return;
    co_await core::Delay(wait);
  }
}

}  // namespace app
