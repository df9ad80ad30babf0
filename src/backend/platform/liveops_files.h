#pragma once

#include "backend/platform/popup_files.h"
#include "engine/core/ordered_map.h"

namespace backend {

// Counts an event, and shows popups when the count reaches certain numbers.
struct JourneyPlan {
  struct Step {
    int64_t count = 0;
    std::string popup;
    std::string campaign;  // advertised by the popup; empty: none
  };
  std::string event;
  std::vector<Step> steps;

  static std::string ActionId(const std::string& journey, const Step& step) {
    return journey + "-" + std::to_string(step.count);
  }
};
using JourneyPlans = core::OrderedMap<std::string, JourneyPlan>;

// The popups in content/popups, and the rules and journeys in content/liveops by which they are shown.
// Operators may change both at any time. If a changed set has a mistake, the former set stays in use. At the
// start there is none, so only the popup, journey or rules with the mistake are left out. The log names
// mistakes, and unknown keys on the pages of popups and mails.
class LiveopsFiles {
 public:
  struct Set {
    json::Value rules;  // rules.json, as it was written
    JourneyPlans journeys;
    PopupFiles popups;
  };

  // `pause` is the time between two looks at the files.
  LiveopsFiles(const std::filesystem::path& content, const Clock& clock,
               std::chrono::milliseconds pause = {});

  std::shared_ptr<const Set> Get();  // on any thread

 private:
  using Written = std::map<std::filesystem::path, std::filesystem::file_time_type>;

  Written FindFiles() const;
  void CheckNewPageKeys() const;
  Set Read(const std::function<void(const core::Error&)>& onMistake) const;  // `onMistake` may rethrow

  const std::filesystem::path _content;
  const Clock& _clock;
  const std::chrono::milliseconds _pause;
  std::mutex _mutex;
  std::chrono::steady_clock::time_point _nextCheck;
  Written _written;
  std::shared_ptr<const Set> _set;
};

}  // namespace backend
