#pragma once

#include "metagame/caches/friends_cache.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/ranking/ranking_order.h"

namespace ui {

class RankingView;

// Ranks the player among friends and club mates by trophies.
class TrophyRoadRankingView : public PopupView {
 public:
  static TrophyRoadRankingView& Create();

  RankingView& Ranking() const { return *_ranking; }

 private:
  core::Ref<RankingView> _ranking;
};

class TrophyRoadRankingViewController final : public PopupViewController<TrophyRoadRankingView> {
 public:
  explicit TrophyRoadRankingViewController(const Services& services);

 protected:
  void Present() override;
  void Back() override {}  // only the popup's buttons close it

 private:
  void OnClose() { Close(); }
  void GetAllSocialInfo();

  const Services _services;
};

// Gives each person a place of their own. People with equal trophies keep their order in the list.
RankingRows RankPeople(std::vector<metagame::FriendInfo> people, std::string_view playerId);

std::shared_ptr<TrophyRoadRankingViewController> CreateTrophyRoadRankingViewController(
    const Services& services);

}  // namespace ui
