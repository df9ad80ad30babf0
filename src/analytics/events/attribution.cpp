#include "analytics/reporting.h"

namespace analytics {

void RudaraAnalytics::StartSession() {}

void RudaraAnalytics::AppOpened() {}

}  // namespace analytics
