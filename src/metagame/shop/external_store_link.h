#pragma once

namespace configuration {
struct ExternalStoreConfiguration;
}

namespace metagame {

// Returns the address of the web shop, which identifies the player by public id. Empty if there is none for
// the player.
std::string ExternalStoreLink(const configuration::ExternalStoreConfiguration& store,
                              const std::string& playerPublicId);

}  // namespace metagame
