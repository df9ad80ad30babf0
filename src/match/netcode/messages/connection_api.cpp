/*
 * Picks the connection API from a protocol config: a missing entry means ReliableUdp, and a text
 * is tried as a name first and then as a number. An entry that isn't text throws, even a JSON
 * number.
 */
#include "match/netcode/messages/connection_api.h"

namespace match {

ConnectionAPI GetConnectionAPI(const json::Value& protocolConfig) {
  const json::Value* api = protocolConfig.Find("connectionAPI");
  if (!api) return ConnectionAPI::ReliableUdp;
  if (!api->IsText()) throw core::Argument("connectionAPI is no text");
  const std::string& text = api->Text();
  if (const auto named = core::Parse<ConnectionAPI>(text)) return *named;
  int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be a number: "1" gives ReliableUdp, but "1x" stops at the x and throws.
  if (error != std::errc() || end != text.data() + text.size()) {
    throw core::Argument("no connection API is called \"" + text + "\"");
  }
  return static_cast<ConnectionAPI>(number);
}

}  // namespace match
