/*
 * Turns the payload of a refusal into a ban with its end, its reason and a clock to count down by.
 */
#include "metagame/chat/ban_info.h"

#include "engine/core/json.h"
#include "engine/core/text.h"

namespace metagame {

BanInfo BanInfo::FromJson(const json::Value& payload) {
  BanInfo info;
  info._clock = std::make_shared<foundation::SystemClock>();
  info._isChildBlocked = payload["blockChild"] == json::Value(true);
  // The rest keeps its defaults, so IsBanned is false for a blocked child.
  if (info._isChildBlocked) return info;
  // Without a readable date the end stays 0, which counts as no ban.
  if (const auto until = core::DateTime::Parse(json::ToText(payload["bannedUntilDate"])))
    info._bannedUntil = until->UnixSeconds();
  info._reason = json::ToText(payload["reason"]);
  info._appealUrl = json::ToText(payload["appealURL"]);
  // Uses the server's time if the answer has it.
  if (const auto milliseconds = core::ParseNumber<int64_t>(json::ToText(payload["time"])))
    info._clock = std::make_shared<foundation::SafeClock>(*milliseconds);
  return info;
}

}  // namespace metagame
