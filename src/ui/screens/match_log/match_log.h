#pragma once

#include "ui/screens/match_log/match_log_view.h"

namespace ui {

class MatchLogViewController : public ScreenViewController<MatchLogView> {
 public:
  explicit MatchLogViewController(const Services& services);

 protected:
  void Present() override;

 private:
  void Load();
  void ReplayClicked(const metagame::BattleLogEntry& entry);
  void ShareClicked(const metagame::BattleLogEntry& entry);
  void CompareClicked(const metagame::BattleLogEntry& entry);

  const Services _services;
  bool _loaded = false;
};

std::shared_ptr<MatchLogViewController> CreateMatchLogViewController(const Services& services);

}  // namespace ui
