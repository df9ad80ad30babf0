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
    std::string type;     // Popup, or a type that the game handles
    std::string payload;  // JSON, may have placeholders such as "$!event.Tour$"; for popups {"popupId":"…"}
    bool composable = false;  // false: only the first such action of an event runs
  };

  std::vector<Trigger> triggers;
  std::vector<Criteria> criteria;
  std::vector<Action> actions;
};

}  // namespace platform
