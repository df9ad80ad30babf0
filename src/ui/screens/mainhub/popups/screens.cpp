/*
 * Creates popups of the hub for a list of screens, where no hub is running. Each row of the table
 * pairs a view's name with a function that builds its controller from the services. The welcome
 * back popup needs a hub context, so WithoutHub makes a small one and ties its lifetime to the
 * popup's.
 */
#include "engine/core/json.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/events/featured_string_popup.h"
#include "ui/screens/events/sale_popup.h"
#include "ui/screens/mainhub/popups/welcome_back_popup.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// A popup of the hub, without the hub around it.
template <class T>
ViewController::Pointer WithoutHub(const Services& services,
                                   std::shared_ptr<T> (*create)(const HubRef& hub)) {
  // Keeps the context alive as long as the popup, which is created with a pointer to it. Members
  // are destroyed in reverse order, so the popup goes before the context.
  struct Shown {
    std::shared_ptr<HubContext> Hub = core::Make<HubContext>();
    std::shared_ptr<T> Popup;
  };
  const auto shown = std::make_shared<Shown>();
  shown->Hub->Services = services;
  shown->Hub->Wallet = std::make_shared<NullWalletViewController>();
  shown->Popup = create(shown->Hub.get());
  // The pointer refers to the popup but shares ownership of the whole struct.
  return {shown, shown->Popup.get()};
}

ViewController::Pointer MakeWelcomeBack(const Services& services) {
  // Index 5 is the sixth character, so the configuration must hold at least six.
  const auto& characters = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER);
  const json::Value rewards = json::Array({json::Object({{"id", "softCurrency"}, {"quantity", 2000}}),
                                           json::Object({{"id", "hardCurrency"}, {"quantity", 20}})});
  const json::Value present = json::Object(
      {{"characterId", characters.at(5)->Id}, {"characterQuantity", 1}, {"rewardContent", rewards}});
  // The sample goes into the player cache of the given services before the popup is created, and
  // nothing here takes it out again.
  services->Caches->PlayerCache->UpdateCache(
      json::Object({{"reengagement", json::Object({{"welcomeCharacter", present}})}}));
  return WithoutHub(services, CreateReengagementWelcomeBackCharacterPopupViewController);
}

ViewController::Pointer MakeFeaturedString(const Services& services) {
  return CreateFeaturedStringPopupViewController(
      services,
      {.StringId = "33cdfa58-11a7-472b-a409-c3ce53375b81", .TitleLocalizationKey = "featured_string_title"});
}
ViewController::Pointer MakeSale(const Services&) { return CreateBlackFridayPopupViewController(70); }

constexpr ListedScreen kScreens[] = {
    {"FeaturedStringPopupView", MakeFeaturedString},
    {"BlackFridayPopupView", MakeSale},
    {"ReengagementWelcomeBackCharacterPopupView", MakeWelcomeBack},
};

}  // namespace

constinit const ScreenFolder HubPopupScreens{"popups", kScreens};

}  // namespace ui
