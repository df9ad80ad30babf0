#pragma once

#include "assets/factories/club_slam_assets_factory.h"
#include "engine/core/task.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/screens/clubcontest/slam_characters.h"

namespace ui {

// The champions who play the slam, for all screens that show or choose them.
class SlamLineup : public core::Object {
 public:
  // `location` names the screen for reports. Popups about the line-up open over `screen`.
  SlamLineup(const Services& services, ViewController& screen, std::string_view location);

  metagame::MetagameClubSlamLineupCache& Cache() const { return *_cache; }
  const std::optional<metagame::ClubSlamLineup>& Active() const { return _cache->ActiveLineup(); }
  std::shared_ptr<metagame::Deck> ActiveDeck() const {  // null: nobody plays yet
    return _cache->ActiveDeckOf(_cache->ActiveLineupId());
  }
  bool IsActiveResting() const;
  SlamPlace ActivePlace() const { return PlaceAt(_cache->ActiveLineupId()); }

  void Show(ClubSlamCharacterBarView& bar) const;
  void Show(CharacterDetailsView& details) const;  // shows the active champion; no-op if there is none

  // Fills an empty place: the back end chooses a champion, who then plays next. Returns false if nobody came;
  // the player was told why.
  core::Task<bool> Fill(ClubSlamCharacterBarView& bar);
  // Tells the player why something isn't possible with the line-up.
  void Explain(std::string_view titleKey, std::string_view textKey, bool isError);

 private:
  SlamPlace PlaceAt(int32_t position) const;
  int64_t RestSecondsLeft(int32_t position) const;

  const Services _services;
  const core::Ref<ViewController> _screen;
  const std::string_view _location;
  const std::shared_ptr<metagame::MetagameClubSlamLineupCache> _cache;
  const assets::CharacterBarAssets _looks;
  bool _isExplaining = false;
};

}  // namespace ui
