/*
 * Builds the wheel's popups, gameplay and reward screens on demand for a list of named entries.
 * The factories go through Wheels, which swaps the cache's module for one whose Spin answers at
 * once with a fixed wedge, and then take the free or premium wheel from that same cache. Gameplay
 * entries go through Play, which sets up the arena first and reads the looks without waiting. The
 * spin entries also serve by themselves after a delay, so no swipe is needed.
 */
#include "assets/factories/item_assets_factory.h"
#include "engine/core/delay.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "presentation/assembly/match_art.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/wheel/ace_wheel_animations.h"
#include "ui/screens/wheel/wheel_collect_reward.h"
#include "ui/screens/wheel/wheel_controller.h"
#include "ui/screens/wheel/wheel_gameplay.h"
#include "ui/screens/wheel/wheel_popups.h"

namespace ui {

namespace {

// The player's own wheels, with a spin that always stops on the same wedge.
class SureWheels final : public liveops::NullWheelModule {
 public:
  SureWheels(const liveops::IWheelModule& wheels, int32_t drawn)
      : _wheels(wheels.PassiveWheels()), _drawn(drawn) {}

  const Wheels& PassiveWheels() const override { return _wheels; }
  core::Task<liveops::WheelSpinData> Spin(std::string) override {
    // Whatever id is passed, the wedge comes from the free wheel of the first entry. An index
    // beyond its wedges fails here, not later in the animation.
    const liveops::WedgeMetadata& wedge = _wheels.at(0)->FreeWheel->Wedges.at(size_t(_drawn));
    // The task is complete from the start, which is what lets MakeReward call Get right after
    // Spin.
    return core::Task<liveops::WheelSpinData>::Completed(
        {nullptr, _drawn, wedge, {wedge.Reward.AsPackReward(), {}}});
  }

 private:
  // Held by value, because the module these wheels came from is replaced as soon as this object is
  // built.
  const Wheels _wheels;
  const int32_t _drawn;
};

metagame::MetagameWheelCache& Wheels(const Services& services, int32_t drawn = 0) {
  metagame::MetagameWheelCache& cache = *services->Caches->WheelCache;
  // The current module is read before its successor takes its place. Opening a second screen wraps
  // the first SureWheels: the wheels stay the same and just the drawn wedge changes.
  cache.SetWheelModule(std::make_shared<SureWheels>(*cache.WheelModule(), drawn));
  return cache;
}

ViewController::Pointer MakeFreePopup(const Services& services) {
  return core::Make<WheelFreePopupViewController>(services, Wheels(services).GetFreeWheel());
}
ViewController::Pointer MakePremiumPopup(const Services& services) {
  return core::Make<WheelPremiumPopupViewController>(services, Wheels(services).GetPremiumWheel());
}
ViewController::Pointer MakeLeavePopup(const Services& services) {
  return core::Make<WheelLeavePopupViewController>(services, Wheels(services).GetFreeWheel());
}

std::shared_ptr<WheelGameplayViewController> Play(const Services& services,
                                                  std::shared_ptr<const liveops::WheelMetadata> wheel) {
  ShowWheelArena(services);
  // Nothing waits here, so the later Get relies on the look being loaded by then. The wheel is
  // asked for its kind now because it is moved into the screen below.
  const auto look = LoadWheelLook(services, wheel->IsFree());
  const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
  const auto screen = core::Make<WheelGameplayViewController>(
      services, std::move(wheel), *look.Get(), services->ItemAssets->GetLook(deck.ItemIds(), deck.Skin));
  // The lambda holds the art itself, so it needs neither the screen nor the services when the view
  // ends.
  screen->TView().Own(screen->TView().Ending.Add([art = services->MatchArt] { art->Arenas.Unload(); }));
  return screen;
}
ViewController::Pointer MakeGameplay(const Services& services) {
  return Play(services, Wheels(services).GetFreeWheel());
}
ViewController::Pointer MakePremiumGameplay(const Services& services) {
  return Play(services, Wheels(services).GetPremiumWheel());
}
// The wedge is a template argument so that MakeSpin<9> has the same signature as the other
// factories and fits in the same table.
template <int32_t Drawn>
ViewController::Pointer MakeSpin(const Services& services) {
  const auto screen = Play(services, Wheels(services, Drawn).GetFreeWheel());
  // The lambda holds a plain pointer, so the timer does not keep the screen alive. The delay
  // leaves the intro time to play.
  core::Delay(5.2).Then(screen.get(), [screen = screen.get()] { screen->Serve(); });
  return screen;
}

template <int32_t Drawn>
ViewController::Pointer MakeReward(const Services& services) {
  const metagame::MetagameWheelCache& wheels = Wheels(services, Drawn);
  return core::Make<WheelCollectRewardPopupViewController>(services, wheels.GetFreeWheel(),
                                                           wheels.WheelModule()->Spin("").Get());
}

// The number in angle brackets is the wedge drawn. Wedge 0 gives a jackpot as long as the free
// wheel's first wedge has the type Special, since the screens go by the wedge's type and not by
// its index.
constexpr ListedScreen kScreens[] = {{"WheelFreePopupView", MakeFreePopup},
                                     {"WheelPremiumPopupView", MakePremiumPopup},
                                     {"WheelLeavePopupView", MakeLeavePopup},
                                     {"WheelIntro", MakeGameplay, 1},
                                     {"WheelGameplayView", MakeGameplay, 6},
                                     {"WheelPremiumGameplay", MakePremiumGameplay, 6},
                                     {"WheelServe", MakeSpin<9>, 6.3f},
                                     {"WheelHit", MakeSpin<9>, 7.4f},
                                     {"WheelPrize", MakeSpin<9>, 11.8f},
                                     {"WheelJackpot", MakeSpin<0>, 11.8f},
                                     {"WheelCollectRewardPopupView", MakeReward<9>},
                                     {"WheelCollectJackpot", MakeReward<0>}};

}  // namespace

constinit const ScreenFolder WheelScreens{"wheel", kScreens, false, /*HasScene=*/true};

}  // namespace ui
