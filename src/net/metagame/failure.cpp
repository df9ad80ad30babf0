#include "net/metagame/failure.h"

#include "platform/modules/logger.h"

namespace net {

MetagameClientErrorResponse ErrorOf(const std::exception_ptr& error) {
  if (!error) return {"", "cancelled", {}};
  try {
    std::rethrow_exception(error);
  } catch (const MetagameClientResponseException& refusal) {  // already logged
    return refusal.Response;
  } catch (const std::exception& fault) {
    platform::Logger::LogError(fault, "A request failed on this side", {});
    return {"", fault.what(), {}};
  }
}

}  // namespace net
