/*
 * Declares a popup for choosing a club badge from one of several groups, where the controller's
 * active index decides which group the underlying select popup gets to show.
 */
#pragma once

#include "metagame/model/clubs/club_badge.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/list_select_popup.h"

namespace ui {

class TabBarItemView;

// All badges that a club can have, in two groups.
class ClubBadgePopupView : public ListSelectPopupView<metagame::ClubBadge> {
 public:
  ClubBadgePopupView();

  core::Event<int32_t> TabSelected;

  void SetupTabs(std::span<const std::string_view> labelKeys);
  void SetActiveTab(int32_t activeIndex);

 protected:
  using ListSelectPopupView::SetupCell;
  void BuildCell(ListSelectPopupViewCell& cell) override;
  void SetupCell(ListSelectPopupViewCell& cell, const metagame::ClubBadge& badge) override;

 private:
  std::vector<core::Ref<TabBarItemView>> _tabs;
};

class ClubBadgePopupViewController final
    : public ListSelectPopupViewController<ClubBadgePopupView, metagame::ClubBadge> {
 public:
  explicit ClubBadgePopupViewController(const Services& services);

 protected:
  // Returns a copy, so the caller can change it without touching the stored group; at() throws if
  // the index has no group.
  std::vector<metagame::ClubBadge> GetElements() override { return _categories.at(size_t(_activeIndex)); }

 private:
  void SwitchTab(int32_t index);

  std::vector<std::vector<metagame::ClubBadge>> _categories;
  // Index into _categories and of the selected tab; starts at the first.
  int32_t _activeIndex = 0;
};

std::shared_ptr<ClubBadgePopupViewController> CreateClubBadgePopupViewController(const Services& services);

}  // namespace ui
