#include "engine/core/dispatch_queue.h"
#include "engine/core/frame.h"
#include "foundation/time/clock.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/tower/cards.h"
#include "ui/screens/tower/entry_popup.h"
#include "ui/screens/tower/tower.h"

namespace ui {

namespace {

using metagame::TowerOfFortuneProvider;
using metagame::TowerOfFortuneReward;

template <class T>
T WaitFor(core::Task<T> task) {
  while (!task.IsEnded()) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
    core::Frame::Step(0.01);
  }
  return std::move(task).Take();
}

// Takes the player up to a lucky floor, and pays to continue after a bomb. Each floor has at most one bomb.
TowerOfFortuneProvider& Climb(const Services& services) {
  constexpr int32_t floor = 3;  // a lucky one
  TowerOfFortuneProvider& tower = *services->Providers->TowerOfFortune;
  const TowerOfFortuneProvider::Charger charger = [](const auto&) {
    return core::Task<metagame::ChargerPaymentResponse>::Completed({.Success = true});
  };
  WaitFor(core::Make<TowerOfFortuneAssetsFactory>(services->AssetBundleLibrary)->LoadBundleAsync());
  WaitFor(tower.Update(false));
  const int64_t now = services->Clock->Now();
  if (!tower.HasStartedPlaying()) WaitFor(tower.StartTowerOfFortune(charger, now));
  while (tower.GetCurrentFloor().DisplayFloorNumber < floor) {
    WaitFor(tower.ChooseCard());
    if (tower.IsOnContinueState()) WaitFor(tower.ContinuePlaying(charger, now));
  }
  metagame::MetagameLifetimeEvents memory = TowerOfFortuneMemory(services);
  memory.MarkAllSeen({std::string(kTowerOfFortuneIntroVideo), std::string(kTowerOfFortuneTutorial)});
  return tower;
}

ViewController::Pointer MakeTower(const Services& services) {
  Climb(services);
  return CreateTowerOfFortuneViewController(services);
}

// All cards of a floor.
class OpenCards final : public ViewControllerImplementation<TowerOfFortuneView> {
 public:
  explicit OpenCards(const Services& services)
      : ViewControllerImplementation(TowerOfFortuneView::Create(services)), _services(services) {
    TowerOfFortuneProvider& tower = Climb(services);
    const std::string& outfit = _services->Configs->SkinsConfig->GetConfigs().begin()->first;
    tower.SetMetadataValue("headerData",
                           json::Object({{"rewardIds", json::Array({outfit, "hardCurrency"})}}));
    TView().SetupHeader(tower);
    TView().UpdateFromProvider(tower);
  }

 protected:
  void Present() override { Open().Forget(); }

 private:
  core::Task<> Open() {
    const core::Task<> dealing = TView().PlayEntryAnimation(TowerOfFortuneCardsView::Cards);
    co_await dealing;
    const std::string& card = _services->Configs->ItemsConfig->GetConfigs().begin()->first;
    const std::vector<TowerOfFortuneReward> cards{{.Id = "softCurrency", .Amount = 80},
                                                  {.Id = card, .Amount = 2},
                                                  {.Id = "match::silver::Tour1", .Amount = 1},
                                                  {.Id = "bomb"}};
    TView().Cards().SetupRewards(_services, 0, cards);
    TView().Cards().ShowAll();
  }

  const Services _services;
};
ViewController::Pointer MakeOpenCards(const Services& services) { return core::Make<OpenCards>(services); }

ViewController::Pointer MakeEntry(const Services& services) {
  WaitFor(services->Providers->TowerOfFortune->Update(false));
  return CreateTowerOfFortunePopupViewController(services, std::make_shared<NullWalletViewController>(),
                                                 false);
}

// Describes a tower whose prizes are multiplied.
core::Task<json::Value> DescribePremium(Services services, std::string route, json::Value parameters) {
  json::Value state = co_await services->ClientQueue->RequestAsync(route, parameters);
  json::Value instance = state["instance"];
  instance.Set("entryMultipliers", json::Array({3}));
  state.Set("instance", instance);
  co_return state;
}
std::shared_ptr<TowerOfFortuneProvider> PremiumTower(const Services& services) {
  const auto tower = core::Make<TowerOfFortuneProvider>(
      metagame::TowerOfFortuneGame{.Request = [services](const auto& route, const auto& parameters) {
        return DescribePremium(services, route, parameters);
      }});
  WaitFor(tower->Update(false));
  return tower;
}
ViewController::Pointer MakePremiumEntry(const Services& services) {
  const auto tower = PremiumTower(services);
  TowerOfFortunePopupView& view = TowerOfFortunePopupView::Create(/*isUnlocked=*/false);
  view.Setup(services, *tower, services->Clock->Now());
  return core::Make<PopupViewController<TowerOfFortunePopupView>>(view);
}

ViewController::Pointer MakePremiumTower(const Services& services) {
  Climb(services);
  const auto tower = PremiumTower(services);
  auto& view = TowerOfFortuneView::Create(services);
  view.SetupHeader(*tower);
  view.UpdateFromProvider(*tower);
  return core::Make<ViewControllerImplementation<TowerOfFortuneView>>(view);
}

template <class View>
ViewController::Pointer MakeChoice(View& view) {
  return core::Make<TowerOfFortuneChoicePopupViewController<View>>(view);
}
ViewController::Pointer MakeBomb(const Services&) {
  constexpr int32_t gems = 20;
  return MakeChoice(TowerOfFortuneBombPopupView::Create(gems, /*canContinueWithAds=*/true));
}
ViewController::Pointer MakeGiveUp(const Services& services) {
  return MakeChoice(TowerOfFortuneGiveUpPopupView::Create(services, Climb(services)));
}
ViewController::Pointer MakeFinalLevel(const Services& services) {
  return MakeChoice(TowerOfFortuneFinalLevelReachedPopupView::Create(services, Climb(services)));
}
ViewController::Pointer MakeInfo(const Services&) { return CreateTowerOfFortuneInfoPopupViewController(); }

constexpr ListedScreen kTowerScreens[] = {{"TowerOfFortuneView", MakeTower, 3},
                                          {"TowerOfFortuneOpenCards", MakeOpenCards, 3},
                                          {"TowerOfFortunePremiumTower", MakePremiumTower},
                                          {"TowerOfFortunePopupView", MakeEntry},
                                          {"TowerOfFortunePremiumEntry", MakePremiumEntry},
                                          {"TowerOfFortuneBombPopupView", MakeBomb},
                                          {"TowerOfFortuneGiveUpPopupView", MakeGiveUp},
                                          {"TowerOfFortuneFinalLevelReachedPopupView", MakeFinalLevel},
                                          {"TowerOfFortuneInfoPopupView", MakeInfo}};

}  // namespace

constinit const ScreenFolder TowerScreens{"tower", kTowerScreens};

}  // namespace ui
