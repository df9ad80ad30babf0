#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/gradient.h"
#include "metagame/shop/piggy_bank.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// How the piggy bank looks: a record of the program's views.
struct PiggyBankAssets {
  struct StateAssets {
    std::string Icon;
    core::Gradient Background;
    core::Gradient ProgressBarFill, ProgressBarOuterFill,
        ProgressBarOutermostFill;  // the last two: its empty part, its edge
  };
  struct RewardAssets {
    std::string Type, TitleKey, Icon;  // of strings each has its own
  };
  StateAssets EmptyState, PartiallyFullState, FullState;
  std::vector<RewardAssets> SummaryAssets;  // one for each type that a bank may hold

  static std::shared_ptr<const PiggyBankAssets> Load(const Services& services);
  const StateAssets& GetAssets(metagame::PiggyBankState state) const;
};

// How full something is, also in words.
class ProgressBarView : public core::Behaviour {
 public:
  static ProgressBarView& Create(theme::Parent parent, core::Vector2 size);
  void SetPercentage(int32_t percentage);  // 100: "full"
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
  void Jump();  // it is full

 private:
  core::Ref<Image> _piggyBankImage;
  core::Ref<Text> _level;
  core::Ref<ProgressBarView> _progressBar;
};

// What is in the bank, in rows of three.
class PiggyBankRewardsSummaryView : public core::Behaviour {
 public:
  static constexpr float Gap = 18;
  static PiggyBankRewardsSummaryView& Create(theme::Parent parent, core::Vector2 cell, bool showTitles);

  // No more than `mostCells`, the most valuable ones first. A single row is half as high again. As a taste of what is
  // in it, the last one are gems, if there are any.
  void Setup(const Services& services, const PiggyBankAssets& assets, size_t mostCells, bool isTaste = false);
  // What is in it now, or what it can hold at most, in red.
  void ShowMaxRewards(const metagame::MetagamePiggyBankCache& bank, bool shown);

 private:
  void Choose(const std::vector<metagame::PiggyBankReward>& rewards, std::span<const std::string_view> types,
              size_t mostCells);
  void AddReward(const PiggyBankAssets::RewardAssets& assets, assets::SpritePromise icon,
                 const LocalizedString& title);

  core::Vector2 _cell;
  bool _showTitles = false;
  std::vector<size_t> _rewards;  // of the bank's, by cell
  std::vector<core::Ref<Text>> _amounts;
};

}  // namespace ui
