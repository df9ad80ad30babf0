#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/shop/piggy_bank.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// How the piggy bank looks: a record in content/bundles/viewsassetbundle.
struct PiggyBankAssets {
  struct StateAssets {
    std::string Icon;
    core::Gradient Background;
    core::Gradient ProgressBarFill, ProgressBarOuterFill,
        ProgressBarOutermostFill;  // the last two: the empty part, and the edge
  };
  struct RewardAssets {
    std::string Type, TitleKey, Icon;  // strings have their own names and icons
  };
  StateAssets EmptyState, PartiallyFullState, FullState;
  core::Gradient ShopSectionTitleBackgroundColor =
      core::Gradient::EvenlySpaced(std::array{theme::Tone::Pink.light, theme::Tone::Pink.dark});
  std::vector<RewardAssets> SummaryAssets;  // one for each type of reward that a bank can hold

  static std::shared_ptr<const PiggyBankAssets> Load(const Services& services);
  const StateAssets& GetAssets(metagame::PiggyBankState state) const;
};

// A progress bar with a percentage.
class ProgressBarView : public core::Behaviour {
 public:
  static ProgressBarView& Create(theme::Parent parent, core::Vector2 size);
  void SetPercentage(int32_t percentage);  // at 100 it says "full"
  void Customize(const PiggyBankAssets::StateAssets& assets);

 private:
  core::Ref<Bar> _fill;
  core::Ref<Text> _percentage;
};

// The piggy bank with its level above and its progress below.
class PiggyBankMiniatureView : public core::Behaviour {
 public:
  static PiggyBankMiniatureView& Create(theme::Parent parent, core::Vector2 size);

  void Setup(const metagame::MetagamePiggyBankCache& bank, const PiggyBankAssets& assets);
  void Jump();  // for a full bank

 private:
  core::Ref<Image> _piggyBankImage;
  core::Ref<Text> _level;
  core::Ref<ProgressBarView> _progressBar;
};

// The bank's content, in rows of three.
class PiggyBankRewardsSummaryView : public core::Behaviour {
 public:
  static constexpr float Gap = 18;
  static PiggyBankRewardsSummaryView& Create(theme::Parent parent, core::Vector2 cell, bool showTitles);

  // Shows at most `mostCells` rewards, the most valuable ones first. The cells of a single row are higher.
  // `isPreview` gives a selection for banks that aren't full: strings come first, and gems last.
  void Setup(const Services& services, const PiggyBankAssets& assets, size_t mostCells,
             bool isPreview = false);
  // Shows what the bank can hold at most, in gold, or else what is in it now.
  void ShowMaxRewards(const metagame::MetagamePiggyBankCache& bank, bool shown);

 private:
  void Choose(const std::vector<metagame::PiggyBankReward>& rewards, std::span<const std::string_view> types,
              size_t mostCells);
  void AddReward(const PiggyBankAssets::RewardAssets& assets, assets::SpritePromise icon,
                 const LocalizedString& title);

  core::Vector2 _cell;
  bool _showTitles = false;
  std::vector<size_t> _rewards;  // the reward's index in the bank, for each cell
  std::vector<core::Ref<Text>> _amounts;
};

}  // namespace ui
