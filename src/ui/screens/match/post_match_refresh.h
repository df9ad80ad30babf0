#pragma once

#include "engine/core/task.h"
#include "match/assembly/client/i_post_match_refresh.h"
#include "ui/framework/client_services.h"

namespace ui {

// Refreshes what a match has changed beyond its result, and has the home screen show what follows from it:
// offers after a defeat, the player's rise in the league after a victory.
class PostMatchRefresh final : public match::IPostMatchRefresh {
 public:
  explicit PostMatchRefresh(const Services& services) : _services(services) {}

  void Refresh(const match::EndMatchPlayerResult& result, std::function<void()> decided) override;

 private:
  void OnLost(const match::EndMatchPlayerResult& result) const;
  static core::Task<> FindRankUp(Services services, int32_t leaguePoints, std::function<void()> decided);
  static core::Task<> RefreshTournament(Services services);
  void RefreshCaches() const;

  const Services _services;
};

}  // namespace ui
