#pragma once

#include "metagame/model/leagues/tournament.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class TournamentQualificationZoneCellView;

// How a tournament is played: its rounds, who goes on, what there is to win.
class TournamentRulesView : public PopupView {
 public:
  static TournamentRulesView& Create(const metagame::Tournament& tournament);

  core::Event<> OpenFAQClicked;

  TournamentQualificationZoneCellView& QualificationZone() const { return *_qualificationZoneCell; }

 private:
  core::Ref<TournamentQualificationZoneCellView> _qualificationZoneCell;
};

class TournamentRulesViewController final : public PopupViewController<TournamentRulesView> {
 public:
  TournamentRulesViewController(const Services& services, const metagame::Tournament& tournament);

 private:
  void OpenFAQTournamentRules();

  const Services _services;
};

// Says from which league on energy drinks are allowed.
LocalizedString DescribeEnergyDrinks(const metagame::Tournament& tournament);

}  // namespace ui
