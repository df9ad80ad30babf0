/*
 * Shares links as one player and opens them as a friend would, to check that both sides agree on
 * their form. Shared text is caught as it is copied, cut down to its link and passed to a link
 * listener, whose request handlers then hold what was asked for.
 */
#include "ui/screens/common/social_share.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/input/input.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/link_listener.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

// Keeps the last replay asked for as text, so that address and owner are compared at once.
struct ReplayOrders final : metagame::IReplayPlayer {
  void PlayReplay(const std::string& url, const std::string& owner, Fail,
                  metagame::PostReplayScreen) override {
    text = url + " of " + owner;
  }
  std::string text;
};

using SocialShareTest = core::EngineTest;

// Links shared with a friend must lead the friend to the right place.
TEST_F(SocialShareTest, LinksAreUnderstood) {
  using namespace metagame;
  const auto services = SampleServices();
  const std::string id = services->Caches->PlayerCache->PublicId();
  const auto replays = std::make_shared<ReplayRequestHandler>();
  const auto orders = std::make_shared<ReplayOrders>();
  replays->SetReplayHandler(orders);
  const auto requests = core::Make<ExternalRequestHandler>(
      replays, std::make_shared<FriendInviteRequestHandler>(),
      std::make_shared<PromotionalEventRequestHandler>(), std::make_shared<PartyMatchRequestHandler>(),
      core::Make<ClubInfoRequestHandler>());
  // The address of a replay is just its match here, so the file a1b2.qvr must arrive as "a1b2".
  const LinkListener friendsGame(requests, {.ReplayAddress = [](const std::string& match) { return match; }});
  const core::Connection paste = input::Input::TextCopied.Add(
      [&](const std::string& text) { friendsGame.Open(text.substr(text.find("https://"))); });

  services->SocialShare->ShareReplay("http://storage/replays/a1b2.qvr");
  EXPECT_EQ(orders->text, "a1b2 of " + id);
  services->SocialShare->ShareFriendBattleInvite();
  EXPECT_EQ(requests->FriendInviteRequestHandler->GetPendingInvite(), id);
  const std::string club = "26833054-04cf-4c1d-8d8d-673fcf285eaa";
  services->SocialShare->ShareClubInvite(club, "Aces");
  const auto asked = requests->ClubInfoRequestHandler->ConsumeRequest();
  // Stops here if no request arrived, since the lines below look inside it.
  ASSERT_TRUE(asked);
  EXPECT_EQ(asked->ClubId, club);
  EXPECT_EQ(asked->SharedBy, id);
}

}  // namespace
}  // namespace ui
