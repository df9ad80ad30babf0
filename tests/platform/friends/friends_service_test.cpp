/*
 * Checks friendships made by link and by invite, from two sides: the platform's friends service
 * and the game's own friends handler on the same backend. Each Phone is a player with their own
 * platform, links, clipboard and analytics, and the tests let several of them act on each other.
 * Calls are waited for one at a time, so each expectation describes the state left by the calls
 * above it. Claims of a link are the exception: they arrive through a callback and must be polled
 * for.
 */
#include "platform/friends/friends_service.h"

#include "engine/device/clipboard.h"
#include "engine/device/links.h"
#include "engine/input/input.h"
#include "metagame/bad_line.h"
#include "metagame/online_platform.h"
#include "platform/api/recording_analytics.h"

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

struct PlatformFriendsTest : metagame::OnlineTest {
  PlatformFriendsTest() { StartBackend(); }

  // The members' order matters. The links' folder is named after the player's id, and the platform
  // is built from the player, analytics, clipboard and links, so it comes last and is destroyed
  // first. Its callback keeps a pointer to this Phone, so a Phone must stay where it was built.
  struct Phone {
    explicit Phone(backend::Backend& backend, const std::string& launchLink = {})
        : player(backend),
          links(core::Make<device::Links>(core::Folders::Data() / player.id, launchLink)),
          platform(backend, player, [this](auto& builder) {
            builder.WithAnalytics("app", {.CustomAnalytics = analytics})
                .WithDeepLink(links.get())
                .WithFriends({.OnInviteClaimed = [this](const auto& result) { claims.push_back(result); },
                              .Clipboard = clipboard});
          }) {}
    FriendsService& Friends() const { return *platform->Friends; }
    std::string Describe() const {  // the numbers of friends, invites from and to this player, and blocks
      const Relationships all = Wait(Friends().ListAllRelationships()).Value().Items;
      std::string text;
      for (const size_t size :
           {all.Friends.size(), all.Outgoing.size(), all.Incoming.size(), all.Blocks.size()})
        text += std::to_string(size);
      return text;
    }
    // Asks the game's handler rather than the friends service, to show that both agree. The result
    // is empty unless there is exactly one friend, so two friends look the same as none.
    std::string GamesFriend() const {
      const json::Value answer =
          Wait(player.queue->RequestAsync("metagame.friendsHandler.loadFriendListWithProvider"));
      return answer["friends"].Size() == 1 ? answer["friends"][0]["publicId"].Text() : "";
    }

    OnlinePlayer player;
    std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
    std::shared_ptr<device::IClipboard> clipboard = device::MakeClipboard();
    std::vector<Result<FriendshipStarted>> claims;
    std::shared_ptr<device::Links> links;
    OnlinePlatform platform;
  };
  template <class T>
  static std::string Ask(const core::Task<Result<T>>& task) {  // returns the error, or an empty string
    const auto result = Wait(task);
    return result.IsSuccessful() ? "" : result.Exception()->what();
  }
};

TEST_F(PlatformFriendsTest, ALinkMakesFriendsOnce) {
  const Phone ana(*backend);
  std::string copied;  // to the system's clipboard
  // Connected before the link is generated, since the copy is announced while that call runs.
  const core::Connection copying =
      input::Input::TextCopied.Add([&](const std::string& text) { copied = text; });
  const auto link = Wait(ana.Friends().GenerateInviteLink(true));
  ASSERT_TRUE(link.IsSuccessful()) << link.Exception()->what();
  EXPECT_EQ(ana.clipboard->Text(), link.Value());
  EXPECT_EQ(copied, link.Value());
  EXPECT_EQ(ana.analytics->Events.back(), "friends:LinkGenerated {}");

  const Phone eve(*backend, link.Value());  // Eve's game is started with the link
  // Nothing here asks for the claim: starting with the link is enough. The result comes later
  // through OnInviteClaimed, hence the wait.
  ASSERT_TRUE(Until([&] { return !eve.claims.empty(); }));
  ASSERT_TRUE(eve.claims[0].IsSuccessful()) << eve.claims[0].Exception()->what();
  EXPECT_TRUE(eve.claims[0].Value().IsFirstTime);
  EXPECT_EQ(eve.GamesFriend(), ana.player.id);
  EXPECT_EQ(ana.GamesFriend(), eve.player.id);
  const auto since = Wait(ana.Friends().ListAllRelationships()).Value().Items.Friends.at(0).Since;
  // Both sides are in seconds and may differ by a minute. A time in milliseconds would miss by
  // far.
  EXPECT_NEAR(double(since.UnixSeconds()), double(backend->GetServices().clock.Now()), 60);

  // Eve has used the link up, so a third player who starts with it gets "not found", and Eve hears
  // of no further claim.
  const Phone late(*backend, link.Value());
  ASSERT_TRUE(Until([&] { return !late.claims.empty(); }));
  EXPECT_STREQ(late.claims[0].Exception()->what(), "not found");
  EXPECT_EQ(late.analytics->Events.back(), "friends:LinkClaimFailed {}");
  EXPECT_EQ(eve.claims.size(), 1u);
}

TEST_F(PlatformFriendsTest, InvitesAndBlocksHoldForTheGameToo) {
  const Phone ana(*backend), eve(*backend);
  const std::string &anaId = ana.player.id, &eveId = eve.player.id;
  // Nobody can invite themselves, and an unknown player is told apart from a forbidden invite by
  // the error.
  EXPECT_EQ(Ask(ana.Friends().CreateRelationshipInvite(anaId)), "precondition failed");
  EXPECT_EQ(Ask(ana.Friends().CreateRelationshipInvite("nobody")), "not found");
  EXPECT_EQ(Ask(ana.Friends().CreateRelationshipInvite(eveId)), "");
  // Ana's four digits come first: 0100 is one outgoing invite, and Eve's 0010 is the same invite
  // seen as incoming.
  EXPECT_EQ(ana.Describe() + eve.Describe(), "01000010");
  EXPECT_EQ(Ask(ana.Friends().CancelRelationshipInvite(eveId)), "");
  // A cancelled invite leaves nothing to accept.
  EXPECT_EQ(Ask(eve.Friends().AcceptRelationshipInvite(anaId)), "not found");

  EXPECT_EQ(Ask(ana.Friends().CreateRelationshipInvite(eveId)), "");
  EXPECT_TRUE(Wait(eve.Friends().AcceptRelationshipInvite(anaId)).Value().IsFirstTime);
  EXPECT_EQ(ana.GamesFriend(), eveId);
  EXPECT_EQ(Ask(ana.Friends().CreateRelationshipInvite(eveId)), "precondition failed");
  EXPECT_EQ(Ask(eve.Friends().DestroyFriendRelationship(anaId)), "");
  EXPECT_EQ(Ask(eve.Friends().CreateRelationshipInvite(anaId)), "");
  // The two were friends before, so this friendship isn't the first, although the invite now went
  // the other way.
  EXPECT_FALSE(Wait(ana.Friends().AcceptRelationshipInvite(eveId)).Value().IsFirstTime);

  EXPECT_EQ(Ask(eve.Friends().CreateBlockRelationship(anaId)), "");
  // The block also ended the friendship. Only Eve, who made it, sees it in her list: Ana has 0000
  // and Eve 0001.
  EXPECT_EQ(ana.Describe() + eve.Describe(), "00000001");
  // The block also holds for requests made through the game's handler, though Ana's own list
  // doesn't show it.
  EXPECT_EQ(CodeOf(ana.player.queue->RequestAsync("metagame.friendsHandler.createFriendRequest",
                                                  json::Object({{"friendPublicID", eveId}}))),
            "DOZ-409");
  EXPECT_EQ(Ask(eve.Friends().DestroyBlockRelationship(anaId)), "");
  // With the block gone, an invite passes again. Rejecting it leaves no trace on either side.
  EXPECT_EQ(Ask(ana.Friends().CreateRelationshipInvite(eveId)), "");
  EXPECT_EQ(Ask(eve.Friends().RejectRelationshipInvite(anaId)), "");
  EXPECT_EQ(ana.Describe() + eve.Describe(), "00000000");
}

TEST_F(PlatformFriendsTest, ALostAnswerStillMakesAFriend) {
  const Phone ana(*backend), eve(*backend);
  EXPECT_EQ(Ask(ana.Friends().CreateRelationshipInvite(eve.player.id)), "");
  const metagame::BadLine line("/api/v1/invites/accept", *backend);
  const auto accepted = Wait(eve.Friends().AcceptRelationshipInvite(ana.player.id));
  ASSERT_TRUE(accepted.IsSuccessful()) << accepted.Exception()->what();
  EXPECT_TRUE(accepted.Value().IsFirstTime);
  // The single call above was answered twice on this path, so the accept was sent again. The
  // caller must not notice: the result is a success, and still counts as the first time.
  EXPECT_EQ(line.answers, 2);
}

}  // namespace
}  // namespace platform
