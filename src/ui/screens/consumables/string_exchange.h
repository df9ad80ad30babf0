/*
 * Declares the popup that trades wildcards for strings. The view raises CardClicked with an item
 * id, and the controller answers by offering packs and then running the exchange.
 */
#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

struct ShopConsumableInfo;

// Strings that the player can get for wildcards, one wildcard for each copy.
class WildcardsConsumableView : public PopupView {
 public:
  static WildcardsConsumableView& Create();

  core::Event<const std::string&> CardClicked;

  // Call it again after the amounts change, with the strings unchanged.
  void Setup(const Services& services, std::span<const std::string> strings, int32_t wildcards);

 private:
  core::Ref<Text> _youHave;
  core::Ref<RectTransform> _cards;
};

class WildcardsConsumableViewController : public PopupViewController<WildcardsConsumableView> {
 public:
  WildcardsConsumableViewController(const Services& services, std::vector<std::string> strings);

 private:
  int32_t Wildcards() const;
  void Refresh();
  void OnCardClicked(const std::string& itemId);
  core::Task<> Exchange(std::string itemId, int32_t copies);

  const Services _services;
  // Fixed for the controller's life, since the cells stay tied to the ids of the first Setup.
  const std::vector<std::string> _strings;
};

std::shared_ptr<WildcardsConsumableViewController> CreateWildcardsConsumableViewController(
    const Services& services, std::vector<std::string> strings);

}  // namespace ui
