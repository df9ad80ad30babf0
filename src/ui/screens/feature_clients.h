#pragma once

#include "ui/framework/client_services.h"

namespace metagame {
class GameplayTutorialClient;
class MetagameBagsClient;
class MetagameBossModeClient;
class MetagameItemClient;
class MetagameLeaguesClient;
class MetagameMaxedCardTradeClient;
class MetagamePlayerClient;
class MetagameProfileClient;
class MetagameRollingOfferClient;
class MetagameSeasonClient;
class MetagameShopClient;
class MetagameSignatureMoveClient;
class MetagameStringTradeClient;
}  // namespace metagame

namespace ui {

// These create back-end clients that need many caches. Rewards that the clients receive are credited at once.
std::shared_ptr<metagame::MetagameBagsClient> CreateBagsClient(const Services& services);
metagame::MetagameBossModeClient CreateBossModeClient(const Services& services);
std::shared_ptr<metagame::MetagameItemClient> CreateItemClient(const Services& services);
std::shared_ptr<metagame::MetagameLeaguesClient> CreateLeaguesClient(const Services& services);
std::shared_ptr<metagame::MetagameMaxedCardTradeClient> CreateMaxedCardTradeClient(const Services& services);
metagame::MetagamePlayerClient CreatePlayerClient(const Services& services);
metagame::MetagameProfileClient CreateProfileClient(const Services& services);
std::shared_ptr<metagame::MetagameRollingOfferClient> CreateRollingOfferClient(const Services& services);
std::shared_ptr<metagame::MetagameSeasonClient> CreateSeasonClient(const Services& services);
std::shared_ptr<metagame::MetagameShopClient> CreateShopClient(const Services& services);
std::shared_ptr<metagame::MetagameSignatureMoveClient> CreateSignatureMoveClient(const Services& services);
std::shared_ptr<metagame::MetagameStringTradeClient> CreateStringTradeClient(const Services& services);

std::shared_ptr<metagame::GameplayTutorialClient> CreateTutorialClient(const Services& services);

}  // namespace ui
