#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::InitializeTest(std::string_view abTestName, uint32_t group) {
  Log("LocalABTestInitialized", [&] { return json::Object({{"ABTestName", abTestName}, {"Group", group}}); });
}

}  // namespace analytics
