/*
 * Shows a popup that ranks the player together with friends and club mates. Present puts up the
 * loading state and starts the requests; when they have ended, GetAllSocialInfo collects the
 * people from the caches, RankPeople turns them into rows, and the ranking view receives these.
 */
#include "ui/screens/trophyroad/friends_ranking.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/screens/ranking/ranking_view.h"
#include "ui/screens/trophyroad/friends_on_road.h"

namespace ui {

TrophyRoadRankingView& TrophyRoadRankingView::Create() {
  auto& view = PopupView::Create<TrophyRoadRankingView>("TrophyRoadRankingView", "friends", 1560);
  Image& ground = theme::CreatePanel(view.Panel(), {}, Surface(theme::Tone::Player.Fill(), 36));
  // The last margin includes the header's height, which keeps the list clear of the popup's title.
  ground.GetRect().Fill(40, 40, 40, HeaderHeight + 40);
  RankingView& ranking = RankingView::Create();
  ranking.SwitchRowsOff();
  ranking.GetTransform().SetParent(&ground.GetTransform(), false);
  theme::RectOf(ranking).Fill(0, 0, 0, 24);
  view._ranking = &ranking;
  view.CloseOnBackgroundTouch();
  return view;
}

TrophyRoadRankingViewController::TrophyRoadRankingViewController(const Services& services)
    : PopupViewController(TrophyRoadRankingView::Create()), _services(services) {
  // Back does nothing in this controller, so this subscription is what leads to Close.
  TView().CloseClicked.Add<&TrophyRoadRankingViewController::OnClose>(this);
}

std::shared_ptr<TrophyRoadRankingViewController> CreateTrophyRoadRankingViewController(
    const Services& services) {
  return core::Make<TrophyRoadRankingViewController>(services);
}

void TrophyRoadRankingViewController::Present() {
  PopupViewController::Present();
  TView().Ranking().ShowLoading();
  // The outcome of loading isn't looked at: after a failed request the ranking shows whoever the
  // caches already hold.
  LoadFriendsAndClubMembers(_services, true).Then(this, [this](const auto&) { GetAllSocialInfo(); });
}

void TrophyRoadRankingViewController::GetAllSocialInfo() {
  const auto& player = *_services->Caches->PlayerCache;
  // This list never contains the player, so adding them by hand makes no duplicate. Being put at
  // the front also places them ahead of people with equal trophies, as the sort is stable: with a
  // player at 500 and friends at 500 and 700, the player is second and the friend at 500 third.
  std::vector<metagame::FriendInfo> people = GetFriendsAndClubMembers(_services, true);
  people.insert(people.begin(), {.PublicID = player.PublicId(),
                                 .ProfilePicture = player.ProviderUserPicUrl(),
                                 .Name = player.Name(),
                                 .Trophies = player.Trophies()});
  TView().Ranking().SetDatabase(_services, RankPeople(std::move(people), player.PublicId()));
}

RankingRows RankPeople(std::vector<metagame::FriendInfo> people, std::string_view playerId) {
  std::ranges::stable_sort(people, std::greater(), &metagame::FriendInfo::Trophies);
  RankingRows rows;
  for (metagame::FriendInfo& one : people)
    rows.Entries.push_back({.Rank = int32_t(rows.Entries.size()) + 1,
                            .Trophies = one.Trophies,
                            .Name = std::move(one.Name),
                            .IsPlayer = one.PublicID == playerId,
                            .PublicId = one.PublicID,
                            .ProviderUserPicURL = std::move(one.ProfilePicture)});
  return rows;
}

}  // namespace ui
