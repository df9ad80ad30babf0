/*
 * Reads the back end's VIP answer into a VIPStatus, with "enabled" as the player's choice of
 * visuals.
 */
#include "metagame/shop/vip_status.h"

#include "engine/core/fields.h"

FIELDS(metagame::VIPStatus, {"enabled", &R::VisualsEnabled}, {"isVIP", &R::IsVip})

namespace metagame {

VIPStatus VIPStatusParser::Parse(const json::Value& data) {
  return json::Read<metagame::VIPStatus>(data, json::Complete, "VIP status");
}

}  // namespace metagame
