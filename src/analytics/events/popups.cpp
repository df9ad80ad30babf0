/*
 * Reports pop-up events by handing Log an event name and a lambda that builds the JSON parameters.
 * The lambdas capture the arguments by reference, string views included, so they must not outlive
 * the call that made them.
 */
#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::PriorityPopUpShown(std::string_view name, EnumName trigger, bool isForced) {
  Log("PopUpShown", [&] {
    return json::Object({{"popup_name", name}, {"trigger", trigger}, {"is_forced", isForced}});
  });
}

void RudaraAnalytics::PopUpInteraction(std::string_view name, std::string_view action) {
  Log("PopUpInteraction", [&] { return json::Object({{"popup_name", name}, {"action", action}}); });
}

void RudaraAnalytics::ShowRatingPopUp(std::string_view location, int32_t victories) {
  Log("ShowRatingPopUp", [&] { return json::Object({{"Location", location}, {"Victories", victories}}); });
}

void RudaraAnalytics::ClickedRatingPopUp(bool pressedYes) {
  Log("ClickedRatingPopUp", [&] { return json::Object({{"PressedYes", pressedYes}}); });
}

}  // namespace analytics
