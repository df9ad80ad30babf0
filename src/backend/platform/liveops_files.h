#pragma once

#include "backend/platform/popup_files.h"
#include "engine/core/ordered_map.h"

namespace backend {

// What is counted, and which popups that leads to.
struct JourneyPlan {
  struct Step {
    int64_t count = 0;
    std::string popup;
    std::string campaign;  // that it advertises; or none
  };
  std::string event;
  std::vector<Step> steps;

  static std::string ActionId(const std::string& journey, const Step& step) {
    return journey + "-" + std::to_string(step.count);
  }
};
using JourneyPlans = core::OrderedMap<std::string, JourneyPlan>;

// content/popups, and content/liveops, by which they are shown. Operators may change both at any time. A set with a
// mistake isn't taken over. At the start, where there is no former one, only the popup, the journey or the rules that have
// it are left out. The log says so, and what pages name wrongly, also of mails.
class LiveopsFiles {
 public:
  struct Set {
    json::Value rules;  // rules.json, as it was written
    JourneyPlans journeys;
    PopupFiles popups;
  };

  LiveopsFiles(const std::filesystem::path& content, const Clock& clock);

  std::shared_ptr<const Set> Get();  // on any thread

 private:
  using Written = std::map<std::filesystem::path, std::filesystem::file_time_type>;

  Written FindFiles() const;
  Set Read(const std::function<void(const core::Error&)>& onMistake) const;  // which may throw it on

  const std::filesystem::path _content;
  const Clock& _clock;
  std::mutex _mutex;
  Written _written;
  std::shared_ptr<const Set> _set;
};

}  // namespace backend
