#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

struct QuestsWheelViewModel {
  LocalizedString Name;
  int32_t Score = 0, TargetScore = 0;
};

// Returns what the player can make progress with now: the points bag, then the day's quests.
std::vector<QuestsWheelViewModel> GetQuestsAvailableToWheel(const Services& services);

// Shows one quest after the other, on screens where players wait. Hidden if there are none.
class QuestsWheelView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1013, 168};
  static constexpr float kSecondsToRefreshQuest = 5;
  static QuestsWheelView& Create(theme::Parent parent);

  void SetDataFetcher(std::function<std::vector<QuestsWheelViewModel>()> fetch);  // called before each quest

 protected:
  void Update() override;

 private:
  struct QuestWheelView {
    core::Ref<RectTransform> visual;
    core::Ref<Text> name, progress;
    core::Ref<Bar> bar;
  };
  void RollWheel(const QuestsWheelViewModel& quest);

  std::function<std::vector<QuestsWheelViewModel>()> _fetch;
  std::array<QuestWheelView, 2> _views;  // used in turn
  size_t _current = 0, _quest = 0;
  float _timeUntilQuestRefresh = kSecondsToRefreshQuest;
};

}  // namespace ui
