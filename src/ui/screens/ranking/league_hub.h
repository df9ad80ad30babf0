#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/tabbed_screen_view.h"

namespace ui {

// A page of the league hub.
class ILeagueHubTab {
 public:
  virtual ~ILeagueHubTab() = default;
  virtual LocalizedString GetName() const = 0;
};
template <class T>
class LeagueHubTab : public TabBarItemViewController<T>, public ILeagueHubTab {
 public:
  using TabBarItemViewController<T>::TabBarItemViewController;

 protected:
  void PresentOverHub(ViewController::Pointer screen) {
    this->TabBarViewController->Controller().PresentViewController(std::move(screen));
  }
};

// Shows where a player stands. Its tabs are rankings.
class LeagueHubView : public TabbedScreenView {
 public:
  static LeagueHubView& Create(std::string_view titleKey);

  core::Event<> InfoClicked;
};

class LeagueHubViewController : public TabBarViewController<LeagueHubView> {
 public:
  LeagueHubViewController(const Services& services, std::string_view titleKey, int32_t initialTab);

  // `event` names the tab in analytics.
  template <class T>
  void AddTab(std::shared_ptr<T> tab, std::string event) {
    TView().AddTab(tab->GetName());
    _events.push_back(std::move(event));
    AddViewController(std::move(tab));
  }

  void OnApplicationBackKeyPressed() override;

 protected:
  void Present() override { ShowInitial(_initialTab); }
  void Back() override { SelfDismiss(); }
  // What differs between the hubs of leagues.
  virtual void ReportTab(const std::string& event) const;
  virtual Pointer CreateInfo() const;

  const Services _services;

 private:
  void OnTab(int32_t index);
  void OnInfo() { PresentViewController(CreateInfo()); }

  const int32_t _initialTab;
  std::vector<std::string> _events;
};

// The player's league, and the rankings of everybody and of the player's region.
enum class LeagueTab : int32_t { MyLeague, Global, Region };
std::shared_ptr<LeagueHubViewController> CreateLeagueHubViewController(const Services& services,
                                                                       LeagueTab tab = LeagueTab::MyLeague);

// Only the ranking of the Grand Tour.
std::shared_ptr<LeagueHubViewController> CreateGrandTourRankingViewController(const Services& services);

}  // namespace ui
