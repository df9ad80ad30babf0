/*
 * Declares a popup that explains league points, split into a view that draws and a controller that
 * fetches. The view is created in its loading state, and the controller later calls SetupInfoPopup
 * or ShowError on it, depending on the answer.
 */
#pragma once

#include "engine/core/task.h"
#include "metagame/model/leagues/league_points.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class LoadingNotice;

// The values index the table of looks in the .cpp file, so a new one needs an entry there at the
// same position.
enum class LeaguePointsType : uint8_t { IndividualLeague, ClubLeague };

// Explains what a league's points are, and how many each kind of match gives.
class LeaguePointsInfoPopupView : public PopupView {
 public:
  static LeaguePointsInfoPopupView& Create(LeaguePointsType type, bool hasFaq);

  core::Event<> FaqClicked;

  void SetupInfoPopup(const metagame::LeaguePointsTables& tables);
  void ShowError();

 private:
  void AddRegion(std::string_view titleKey, std::span<const metagame::LeaguePointsMatchPointsInfo> matches,
                 bool hasLoserCategory);

  LeaguePointsType _type = LeaguePointsType::IndividualLeague;
  // The content of the scroll column, which receives the headings and rows.
  core::Ref<core::Transform> _regions;
  core::Ref<LoadingNotice> _notice;
};

class LeaguePointsInfoPopupViewController final : public PopupViewController<LeaguePointsInfoPopupView> {
 public:
  LeaguePointsInfoPopupViewController(const Services& services, LeaguePointsType type);

 protected:
  void Present() override;

 private:
  core::Task<metagame::LeaguePointsTables> GetMatchInfo() const;
  void OpenFaq();

  const Services _services;
  const LeaguePointsType _type;
};

std::shared_ptr<LeaguePointsInfoPopupViewController> CreateLeaguePointsInfoPopupViewController(
    const Services& services, LeaguePointsType type);

}  // namespace ui
