#pragma once

#include "metagame/model/rewards/pack_reward.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/shop/gems_cell.h"

namespace assets {
struct Look;
}
namespace metagame {
struct PurchasePackData;
}

namespace ui {

class BasicPurchaseHandler;
class IWalletViewController;
class PurchaseLoadingModal;

// A pack of gems, which may also contain a bag and strings.
struct ShopGemsPlusInfo {
  struct RewardItem {
    assets::SpritePromise Sprite;
    LocalizedString Name;
    int32_t Quantity = 0;  // 0: not included
  };
  std::string cellId, OfferedSku;
  int32_t HardCurrency = 0;
  std::string cellPrice;
  RewardItem Bag, String;
};

class GemsPlusPromotionViewCell : public ShopCardsGridViewCell<ShopGemsPlusInfo> {
 public:
  CLONEABLE(GemsPlusPromotionViewCell)
  static GemsPlusPromotionViewCell& Create(theme::Parent parent) {
    return CreateCell<GemsPlusPromotionViewCell>(parent, "GemsPlusPromotionViewCell", theme::Tone::Common);
  }
  void SetupCell(ShopGemsPlusInfo info, bool disabled) override;

 protected:
  void Build(const theme::GoodsFrame& goods) override;
};

// A champion behind three packs, of which the middle one stands out.
class GemsPromotionView : public PopupView {
 public:
  static GemsPromotionView& Create(std::string name, float cardHeight);

  core::Event<std::string, core::Vector2> PackClicked;  // the pack's id, and its place on the screen

  void SetupCharacter(const assets::Look& look);
  void AddCell(ShopGemsInfo info);
  void AddCell(ShopGemsPlusInfo info);
  void SetLoading(bool isLoading);

 private:
  template <class Cell, class Info>
  void Add(Info info);

  core::Ref<RectTransform> _character, _cells;
  core::Ref<PurchaseLoadingModal> _loading;
  int32_t _count = 0;
};

class GemsPromotionViewController : public PopupViewController<GemsPromotionView> {
 public:
  using Packs = std::vector<std::shared_ptr<const metagame::PurchasePackData>>;

  GemsPromotionViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                              GemsPromotionView& view, Packs packs, size_t recommended, std::string location);
  void Destroy() override;

  // Raised once the popup has gone. Passes what the player has bought, if anything, and where on the screen.
  core::Event<const std::optional<metagame::ClaimedReward>&, core::Vector2> Answered;
  bool HasFailed() const { return _hasFailed; }  // false if the player just closed the popup

 protected:
  void Present() override;

 private:
  void Buy(const std::string& packId, core::Vector2 position);
  void OnFailed();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const Packs _packs;
  const size_t _recommended;  // index in _packs
  const std::string _location;
  std::map<std::string, std::string> _impressions;  // keys are the packs' ids
  std::shared_ptr<BasicPurchaseHandler> _purchase;  // null unless one is running
  core::Connection _buying;
  std::optional<metagame::ClaimedReward> _bought;
  core::Vector2 _position;
  bool _hasAnswered = false, _hasFailed = false;
};

// Creates one of two kinds of popups, as operators choose.
std::shared_ptr<GemsPromotionViewController> CreateCurrencyPromotionViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, int32_t missingGems,
    std::string location);

}  // namespace ui
