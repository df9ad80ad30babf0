#pragma once

#include "assets/characters/look.h"
#include "assets/factories/asset_promise.h"
#include "engine/core/task.h"
#include "metagame/model/rewards/reward_base.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/signaturemoves/move_pages.h"

namespace metagame {
struct SignatureMoveConfig;
}

namespace ui {

class CardProgressBar;
class CharacterPicture;
class FormToggleView;
class HoldButton;
class SignatureMoveAttributeViewController;

// What the screen shows about a move.
struct SignatureMoveInfo {
  LocalizedString Title, CharacterName;
  assets::Look Look;
  Fill Color;
  assets::SpritePromise Signature;
  SignatureMoveDescriptions Descriptions;
  bool IsPercentageBased = false;

  int32_t Level = -1, MaxLevel = 0;  // -1: the player doesn't own it
  int32_t Shards = 0, RequiredShards = 0;
  assets::SpritePromise Shard;
  std::string ShardIcon;                        // the name of the shard's picture, for use in texts
  int32_t WildShards = 0, MissingShards = 0;    // WildShards can replace the missing ones
  SignatureMoveAttributes Current, Next, Last;  // `Next` only if the next level isn't the last

  struct Form {
    LocalizedString Primary, Secondary;
    bool IsSecondary = false;
  };
  std::optional<Form> Forms;  // only for champions with two forms

  bool IsOwned() const { return Level >= 0; }
  bool IsMaxLevel() const { return Level == MaxLevel; }
  bool CanUpgrade() const { return !IsMaxLevel() && WildShards >= MissingShards; }
};

// One large card, like the champion's own page: the champion with their signature, what the move does, and
// how many shards are missing for its next level.
class SignatureMoveShardsProgressView : public ScreenView {
 public:
  static SignatureMoveShardsProgressView& Create(const Fill& color);

  core::Event<> InfoClicked, UpgradeClicked;

  void Setup(const SignatureMoveInfo& info);
  FormToggleView& FormToggle() const { return *_formToggle; }

 private:
  void BuildPortrait();
  void BuildProgress(theme::Parent card);
  void BuildUpgrade(theme::Parent card);
  void SetupAttributes(const SignatureMoveInfo& info);
  void SetupUpgrade(const SignatureMoveInfo& info);
  void ShowNextAttributeValues(bool shown) { ShowValues(shown ? &_next : nullptr); }
  void ShowLastAttributeValues(bool shown) { ShowValues(shown ? &_last : nullptr); }
  void ShowValues(const SignatureMoveAttributes* attributes);

  core::Ref<Image> _portrait, _signature, _levelLock, _shard;
  core::Ref<CharacterPicture> _character;
  core::Ref<FormToggleView> _formToggle;
  core::Ref<Text> _level, _title, _name, _upgradePrice, _wildShards, _maxedLabel;
  core::Ref<CardProgressBar> _progressBar;
  core::Ref<RectTransform> _attributeGrid, _seeStatsRow;
  core::Ref<HoldButton> _seeNextLevel, _seeMaxLevel;
  core::Ref<SignatureMovePaginatorController> _paginator;
  core::Ref<AnimatedButton> _upgradeButton;
  struct Cell {
    AttributeIdentifierType Type;
    core::Ref<SignatureMoveAttributeViewController> View;
  };
  std::vector<Cell> _cells;
  SignatureMoveAttributes _next, _last;
  std::array<core::Connection, 2> _loading;
};

// Shows a champion's signature move on its way to the highest level. As soon as there are enough of the
// champion's own shards, they raise the level by themselves. Wild shards are only used if the player agrees.
class SignatureMoveShardsProgressViewController
    : public ScreenViewController<SignatureMoveShardsProgressView> {
 public:
  SignatureMoveShardsProgressViewController(const Services& services,
                                            const metagame::SignatureMoveConfig& move);

  void ShowInfoPopup(std::function<void()> onClose = nullptr);
  // Call if a guide explains the upgrade. Shards then don't raise the level by themselves.
  void LetGuideUpgrade() { _isGuided = true; }

 protected:
  void Present() override;

 private:
  void Setup();
  void OnInfo() { ShowInfoPopup(); }
  void OnFormToggled();
  void ShowExchangeWildshardsPopup();
  core::Task<> UpgradeAutomatically();
  core::Task<> ExchangeWildshards();
  core::Task<> Upgrade();
  core::Task<> ShowRewards(metagame::RewardList rewards);

  const Services _services;
  const metagame::SignatureMoveConfig* _smConfig;  // of the form on display
  bool _isGuided = false, _upgradeInFlight = false;
};

// The champion must have a move. Its art comes first:
//
//   if (co_await LoadSignatureMoveArt(this, _services)) PresentViewController(Create…(_services, id));
std::shared_ptr<SignatureMoveShardsProgressViewController> CreateSignatureMoveShardsProgressViewController(
    const Services& services, std::string_view characterId);
core::Task<bool> LoadSignatureMoveArt(core::Ref<ViewController> screen, const Services& services,
                                      WhileDownloading choice = WhileDownloading::Cancel);

}  // namespace ui
