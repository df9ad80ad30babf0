#pragma once

#include "assets/characters/look.h"
#include "engine/core/task.h"
#include "engine/ui/pointers.h"
#include "metagame/model/items/skin_config.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/common/remote_download_popup.h"

namespace assets {
struct SkinExtraButton;
}
namespace metagame {
class Deck;
struct PurchasePackData;
}  // namespace metagame

namespace ui {

class Bar;
class CharacterPicture;
class Image;
class IWalletViewController;
class LoadingNotice;
class PaginatorBehaviour;
class Text;

// An outfit, and what the player can do about it.
struct ShownSkin {
  enum class State : uint8_t { Equipped, Owned, PreviewOnly, Buyable, Locked, Unavailable, ProPass };
  LocalizedString Name;
  int32_t Tier = 1;
  State State = State::PreviewOnly;
  int32_t Price = 0;     // in gems
  LocalizedString Text;  // why the outfit isn't for sale
  bool OffersPass = false;
  int32_t Index = 0, Count = 1;  // among the outfits to choose from
};

// A champion in an outfit, on a background of the outfit's colour. Dragging turns the champion.
class SkinSelectionView : public ScreenView, public DragHandler {
 public:
  static SkinSelectionView& Create();

  core::Event<> ActionClicked, NextClicked, PreviousClicked, RetryClicked, ExtraClicked;
  core::Event<> Updated;  // each frame

  void Setup(const ShownSkin& skin);
  // `isLoading` shows the champion as a shadow while the outfit is loading.
  void ShowCharacter(const assets::Look& look, bool isLoading);
  void SetupExtraButton(bool hasButton);
  void ShowDownloadError();
  void SetupDownload(uint64_t size);  // shows a progress bar until ShowCharacter
  void ShowDownload(uint64_t loaded);

  void OnDrag(const Pointer& pointer) override;

 protected:
  void Update() override { Updated(); }

 private:
  void SetupAction(const ShownSkin& skin);

  core::Ref<Image> _backgroundImage, _rays;
  core::Ref<CharacterPicture> _character;
  core::Ref<RectTransform> _tier;
  core::Ref<Text> _skinName, _description;
  core::Ref<AnimatedButton> _action, _nextButton, _previousButton, _extraButton;
  core::Ref<Image> _equipped;
  core::Ref<PaginatorBehaviour> _pages;
  core::Ref<LoadingNotice> _notice;
  core::Ref<RectTransform> _download;
  core::Ref<Text> _downloadSize;
  core::Ref<Bar> _downloadBar;
  DownloadProgress _progress;
};

// A champion's outfits. The player can look at them from all sides, wear one that they own, or buy one. A
// preview shows a single outfit.
class SkinSelectionViewController : public ScreenViewController<SkinSelectionView> {
 public:
  SkinSelectionViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet);

  void SetupSelection(const metagame::Deck& deck);
  void SetupPreview(const std::string& skinId, bool canBuySkin);

 protected:
  void Present() override;
  void Dismiss() override { StopDownload(); }

 private:
  using Pack = std::shared_ptr<const metagame::PurchasePackData>;

  const metagame::Deck& ActiveDeck() const;
  void Setup(std::string characterId, std::vector<metagame::SkinConfig> skins);
  std::string WornSkin() const;  // empty: the champion's usual look
  bool IsOwned(const std::string& skinId) const;
  Pack PackOf(const std::string& skinId) const;  // null: the outfit isn't for sale
  ShownSkin Describe(const metagame::SkinConfig& skin) const;

  void SetupCurrentSkin();
  void LoadCharacter();
  void StopDownload();
  void OnUpdate();
  void Step(int32_t by);
  void OnNext() { Step(1); }
  void OnPrevious() { Step(-1); }
  void OnAction();
  std::shared_ptr<const assets::SkinExtraButton> ExtraButton() const;  // null: the outfit has none
  void OnExtraButton();
  void Equip();
  void OfferPass();
  void Buy(const Pack& pack);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  std::string _selectedCharacterId;
  std::vector<metagame::SkinConfig> _characterSkins;
  size_t _currentSkin = 0;
  std::optional<int32_t> _deckId;  // none: a preview
  bool _canBuySkin = true, _isLoading = false;
  std::string _downloading;  // an outfit's bundle; empty: none
  core::Connection _offeringPass;
};

std::shared_ptr<SkinSelectionViewController> CreateSkinSelectionViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, const metagame::Deck& deck);
std::shared_ptr<SkinSelectionViewController> CreateSkinPreviewViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, const std::string& skinId,
    bool canBuySkin);

}  // namespace ui
