#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace assets {
class TourAssetsCollection;
}
namespace metagame {
class IMetagameLifetimeEvents;
}

namespace ui {

class ViewController;

enum class TourDownloadReason : uint8_t { Match, Replay, Preview };

// Has a tour's arena ready before somebody goes there: true once it is. If it must be downloaded, a popup names
// it and its size, and the player may give up. `besides` is one more bundle that is needed there.
core::Task<bool> LoadTour(core::Ref<ViewController> screen, const Services& services,
                          assets::TourAssetsCollection& tours, std::string_view tourId,
                          TourDownloadReason reason, std::string_view besides = "");

// Which tour the player saw open last, so that each is announced once.
class TourUnlockMemory {
 public:
  // What is open when he first comes isn't news.
  TourUnlockMemory(std::shared_ptr<metagame::IMetagameLifetimeEvents> lifetimeEvents,
                   std::string_view maxUnlockedTourId);

  bool LastSeenOtherThan(std::string_view tourId) const;
  void MarkLastSeen(std::string_view tourId);

 private:
  const std::shared_ptr<metagame::IMetagameLifetimeEvents> _lifetimeEvents;
};

}  // namespace ui
