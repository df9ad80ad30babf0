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

// Downloads a tour's arena if necessary. Returns true once it is ready. A popup names the tour and the
// download's size, and lets the player give up. `outfit` is the bundle of an outfit that somebody wears there.
// If it takes long to load, LoadTour ends without it, because champions have clothes of their own.
core::Task<bool> LoadTour(core::Ref<ViewController> screen, const Services& services,
                          assets::TourAssetsCollection& tours, std::string_view tourId,
                          TourDownloadReason reason, std::string_view outfit = "");

// Remembers which tour the player saw unlocked last, so that each is announced once.
class TourUnlockMemory {
 public:
  // If nothing is remembered yet, the tour `maxUnlockedTourId` counts as seen.
  TourUnlockMemory(std::shared_ptr<metagame::IMetagameLifetimeEvents> lifetimeEvents,
                   std::string_view maxUnlockedTourId);

  bool LastSeenOtherThan(std::string_view tourId) const;
  void MarkLastSeen(std::string_view tourId);

 private:
  const std::shared_ptr<metagame::IMetagameLifetimeEvents> _lifetimeEvents;
};

}  // namespace ui
