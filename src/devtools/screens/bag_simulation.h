#pragma once

#include "devtools/pages/developer_session.h"
#include "engine/core/json.h"
#include "ui/kit/screen_view.h"

namespace ui {
class Text;
}

namespace devtools {

// Shows what bags give over time: opens those of many days and weeks, and adds up their contents. The first
// player is the developer's own account, which is lost. All others are new.
class BagSimulation {
 public:
  struct Plan {
    int32_t NumberOfPlayers = 1;
    std::vector<int32_t> DaysInTour;      // of each official tour
    std::vector<int32_t> WeeksPerLeague;  // of each league, the lowest first
    float FreeBagsPerDay = 0, VictoryBagsPerDay = 0, MatchBagsPerDay = 0;
    bool IsDetailed = false;  // also adds up the contents for each kind of bag
  };
  struct Dependencies {
    std::vector<std::string> Tours, Leagues;  // ids
    std::function<core::Task<metagame::MetagameBagPrize>(MetagameCheatsClient::Bag, const std::string& tour)>
        Open;
    std::function<core::Task<>(const std::string& league)> ChangeLeague;
    std::function<core::Task<>()> CreatePlayer;  // replaces the current player, who is deleted
  };
  static constexpr double AnswerTimeout = 15;  // seconds for an answer; then it counts as failed

  // Reads a number for each stage; missing ones are like the first: "3 4" for three tours is 3, 4 and 3.
  // Throws core::Argument for anything else.
  static std::vector<int32_t> ReadPerStage(std::string_view text, size_t stages);

  // {"players":[{"day0":{"gold":…,"gems":…,"<id of a card>":…},…}]}
  static core::Task<json::Value> Run(Plan plan, Dependencies around);
};

class BagSimulationView : public ui::ScreenView {
 public:
  static BagSimulationView& Create();

  std::string NumberOfPlayers = "1", NumberOfDaysInTour = "1", VictoryBagsPerDay = "1", MatchBagsPerDay = "3",
              FreeBagsPerDay = "2", WeeksPerLeague = "1";
  bool ToggleDetailed = false;
  core::Ref<ui::Text> OutputText;
  core::Event<> OnSimulate;
};

class BagSimulationViewController final : public ui::ScreenViewController<BagSimulationView> {
 public:
  explicit BagSimulationViewController(const ui::Services& services);

 private:
  void ClickedSimulate();
  core::Task<> Simulate(BagSimulation::Plan plan);

  const ui::Services _services;
  const MetagameCheatsClient _cheats{};
  bool _isRunning = false;
};

}  // namespace devtools
