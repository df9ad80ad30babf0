#pragma once

namespace platform {

// What operators want to happen when players do something.
struct ApiConfig {
  struct Id {
    int32_t id = 0;
  };
  struct Rule {
    int32_t id = 0;
    std::vector<Id> criteria;  // all must hold
    Id action;
  };
  struct Trigger {
    int32_t id = 0;
    std::string event_name;  // of analytics
    std::optional<std::vector<Rule>> rules;
  };
  struct Criteria {
    static constexpr std::string_view Operators[] = {
        "$LENGTH", "$MAX", "$MIN", "$GT", "$LT", "$GEQ", "$LEQ", "$EQ", "$NEQ", "$CONTAINS", "$NCONTAINS"};

    int32_t id = 0;
    std::vector<std::string> operation;  // the words of an expression, as CriteriaCalculator reads them
  };
  struct Action {
    static constexpr std::string_view Popup = "liveops-popup";

    int32_t id = 0;
    std::string type;     // Popup, or what the game makes of it
    std::string payload;  // JSON, in which "$!event.Tour$" stands for a value; of popups {"popupId":"…"}
    bool composable = false;  // happens beside others; of those that aren't, an event has one
  };

  std::vector<Trigger> triggers;
  std::vector<Criteria> criteria;
  std::vector<Action> actions;
};

}  // namespace platform
