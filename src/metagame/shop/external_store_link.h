#pragma once

namespace configuration {
struct ExternalStoreConfiguration;
}

namespace metagame {

// Where a player buys on the web, known to the shop by his public id. Empty: there is no such shop for him.
std::string ExternalStoreLink(const configuration::ExternalStoreConfiguration& store,
                              const std::string& playerPublicId);

}  // namespace metagame
