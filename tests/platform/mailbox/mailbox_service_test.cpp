/*
 * These tests run a device's mailbox against a real backend in the same process and check that a
 * gift is paid once, whatever happens between the claim and its answer. A claim that can't be
 * delivered is kept in pending_claims.json and sent again as frames pass, also after a restart.
 * The tests stop the backend, lose an answer, prescribe an error, switch the account or edit the
 * file, then compare the device's lists with the coins in the backend's wallet. Most need an
 * authenticated account first, because mails and claims belong to a player.
 */
#include "platform/mailbox/mailbox_service.h"

#include "backend/wallet.h"
#include "engine/core/log.h"
#include "metagame/bad_line.h"
#include "metagame/online_platform.h"

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

struct MailboxTest : metagame::OnlineTest {
  MailboxTest() { StartBackend(); }

  // With a single attempt a failed request is reported at once, and repeating the claim is left to
  // the mailbox.
  static void WithMailbox(OrvanePlatformBuilder& builder) {
    builder.WithMailbox().WithNetworkingOptions({.ExponentialBackoffMaxAttempts = 1});
  }
  // Reads the wallet inside the backend and not what the device believes, so it needs a running
  // backend and a player known to it.
  int64_t Coins(const std::string& id) const {
    return backend::Wallet::BalanceOf(*backend->GetServices().players.Find(id), "softCurrency");
  }
  // Gives 0 for a success, for another kind of exception and for a mailbox error without a status.
  static int32_t StatusOf(const Result<>& result) {
    const auto* const error = dynamic_cast<const MailboxException*>(result.Exception().get());
    return error ? error->HttpStatusCode.value_or(0) : 0;
  }
  // Each id is followed by a space, so an empty list gives an empty text and the order of the list
  // is checked too.
  template <class T>
  static std::string Ids(const Result<std::vector<T>>& list) {
    std::string ids;
    for (const T& one : list.Value()) ids += one.Id + " ";
    return ids;
  }
};

TEST_F(MailboxTest, WhatIsClaimedWithoutANetworkComesOnceLater) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithMailbox);
  ASSERT_TRUE(Until([&] { return device->Account->IsAuthenticated(); }));
  const auto mails = Wait(device->Mailbox->GetMails());
  EXPECT_EQ(Ids(mails), "cup gift-1 welcome ");
  EXPECT_EQ(mails.Value()[2].Title, "Welcome to Courtfall!");
  EXPECT_EQ(Ids(Wait(device->Mailbox->GetUnclaimedClaims())), "gift-1 ");
  // Must be read before the backend is stopped, since Coins looks into the live one.
  const int64_t before = Coins(player.id);

  logging::Capture log;
  backend.reset();
  EXPECT_FALSE(Wait(device->Mailbox->ProcessClaim("gift-1")).IsSuccessful());
  StartBackend();
  // The new backend may listen on another port, so the device has to be pointed to it before it
  // starts again.
  core::Environment::Set("platform", {"platform.localhost", backend->PlatformPort()});
  device.RestartKilled();
  ASSERT_TRUE(Until([&] { return device->Account->IsAuthenticated(); }));
  EXPECT_EQ(Ids(Wait(device->Mailbox->GetUnclaimedClaims())), "");  // gift-1 is still being claimed
  EXPECT_EQ(Coins(player.id), before);
  // 80 frames of half a second make 40 seconds of game time, in which the pending claim is sent
  // again.
  core::Frame::Step(0.5, 80);
  ASSERT_TRUE(Until([&] { return Coins(player.id) == before + 500; }));

  OnlinePlayer again(*backend);  // another login, with which the game claims the same gift too late
  const auto login =
      again.queue->RequestAsync("metagame.claimsHandler.claimReward",
                                json::Object({{"accessToken", player.accessToken}, {"claimId", "gift-1"}}));
  EXPECT_EQ(CodeOf(login), "DOZ-427");
  EXPECT_EQ(StatusOf(Wait(device->Mailbox->ProcessClaim("gift-1"))), 409);
  EXPECT_EQ(Coins(player.id), before + 500);
}

TEST_F(MailboxTest, AClaimWhoseAnswerIsLostHasSucceeded) {
  const OnlinePlayer player(*backend);
  // Unlike the other tests this one keeps the default number of attempts, because the request has
  // to be repeated after its first answer is lost.
  OnlinePlatform device(*backend, player, [](auto& builder) { builder.WithMailbox(); });
  ASSERT_TRUE(Until([&] { return device->Account->IsAuthenticated(); }));
  const int64_t before = Coins(player.id);
  const logging::Capture log;
  metagame::BadLine line("/v2/games/courtfall:production/players/" + player.id + "/claims/gift-1/claim",
                         *backend);
  EXPECT_TRUE(Wait(device->Mailbox->ProcessClaim("gift-1")).IsSuccessful());
  // The first answer was lost and the second arrived. The player still gets 500 coins and not
  // 1000.
  EXPECT_EQ(line.answers, 2);
  EXPECT_EQ(Coins(player.id), before + 500);

  const auto mails = Wait(device->Mailbox->GetMails());
  // Mails come in the order cup, gift-1, welcome, so these are the claimed gift and a mail with
  // nothing to claim.
  const Mail &gift = mails.Value().at(1), &news = mails.Value().at(2);
  EXPECT_TRUE(gift.Claimed && !gift.Resources.empty());
  EXPECT_TRUE(!news.Claimed && news.Resources.empty());
}

TEST_F(MailboxTest, ClaimsBelongToWhoeverMadeThem) {
  const OnlinePlayer ana(*backend), eve(*backend);
  OnlinePlatform device(*backend, ana, WithMailbox), evesPhone(*backend, eve);
  ASSERT_TRUE(
      Until([&] { return device->Account->IsAuthenticated() && evesPhone->Account->IsAuthenticated(); }));
  logging::Capture log;
  // The route contains ana's id, so only her claim is answered with this error, and eve's claims
  // would go through.
  core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json",
                    R"({"answers":{"/v2/games/courtfall:production/players/)" + ana.id +
                        R"(/claims/gift-1/claim":{"code":"DOZ-503"}}})");
  EXPECT_EQ(StatusOf(Wait(device->Mailbox->ProcessClaim("gift-1"))), 503);
  device->Account->SwitchToRemoteAccount(eve.id, eve.accessToken);
  ASSERT_TRUE(Until([&] { return device->Identification->Player.AccountId == eve.id; }));
  // In these 70 seconds a claim left over from ana would be sent for eve if it weren't kept apart
  // by account. Her own gift-1 stays unclaimed and her coins stay at 1000.
  core::Frame::Step(1, 70);
  EXPECT_EQ(Ids(Wait(device->Mailbox->GetUnclaimedClaims())), "gift-1 ");
  EXPECT_EQ(Coins(eve.id), 1000);

  // The game itself has already granted this gift.
  EXPECT_TRUE(Wait(device->Mailbox->MarkAsClaimed("gift-1")).IsSuccessful());
  EXPECT_EQ(Ids(Wait(device->Mailbox->GetUnclaimedClaims())), "");
  EXPECT_EQ(Coins(eve.id), 1000);
  EXPECT_FALSE(Wait(device->Mailbox->ProcessClaim(" ")).IsSuccessful());
  const auto gift =
      Wait(device->Mailbox->AddClaim("for me", json::Object({{"hardCurrency", 1000}}), "me", "1"));
  EXPECT_FALSE(gift.IsSuccessful());
}

TEST_F(MailboxTest, AClaimOfAnUnknownMethodStays) {
  const OnlinePlayer player(*backend);
  OnlinePlatform device(*backend, player, WithMailbox);
  // The pending claims lie in a folder named after the player, somewhere below the device's
  // folder.
  std::filesystem::path file;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(device.Folder()))
    if (entry.is_directory() && entry.path().filename() == player.id)
      file = entry.path() / "pending_claims.json";
  ASSERT_FALSE(file.empty());
  // The number is the claim method, and this one can't be carried out. Sending it fails, and the
  // entry must survive so that the claim isn't lost.
  core::ReplaceFile(file, R"({"gift-1":2})");
  const logging::Capture log;
  device.Restart();
  ASSERT_TRUE(Until([&] { return device->Account->IsAuthenticated(); }));
  core::Frame::Step(1, 70);
  // Shows that the claim was really tried; otherwise the unchanged file would prove nothing.
  EXPECT_TRUE(log.Contains("Flush failed for claim"));
  EXPECT_EQ(core::ReadFile(file), R"({"gift-1":2})");
}

TEST_F(MailboxTest, AClaimCountsOnceItIsOnTheDisk) {
  const std::filesystem::path file = core::Folders::Data() / "claims" / "pending_claims.json";
  std::filesystem::create_directories(file.parent_path());
  const auto logger = MakeNullPlatformLogger();
  PendingClaimsStore store(FilePersistency(file), logger);
  EXPECT_TRUE(store.TryAdd("a", ClaimMethod::ProcessClaim));
  // Adding a known id again succeeds without a second entry, and removing an unknown one succeeds
  // too. Only blank ids are refused.
  EXPECT_TRUE(store.TryAdd("a", ClaimMethod::MarkAsClaimed));
  EXPECT_TRUE(store.TryRemove("b"));
  EXPECT_FALSE(store.TryAdd(" ", ClaimMethod::ProcessClaim) || store.TryRemove(" "));
  EXPECT_EQ(core::ReadFile(file), R"({"a":1})");
  EXPECT_EQ(PendingClaimsStore(FilePersistency(file), logger).Claims(), store.Claims());
  // Without its folder the file can't be written, so both changes are refused and the claims in
  // memory stay as they were, with "a" alone.
  std::filesystem::remove_all(file.parent_path());
  EXPECT_FALSE(store.TryAdd("b", ClaimMethod::ProcessClaim));
  EXPECT_FALSE(store.TryRemove("a"));
  EXPECT_EQ(store.Claims().size(), 1u);
}

}  // namespace
}  // namespace platform
