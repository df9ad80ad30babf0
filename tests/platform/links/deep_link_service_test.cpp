/*
 * Follows links and installs between devices and a local backend. A link made on one phone is
 * opened on another, where subscribers get its content as a typed value; a click on a promotion
 * link is matched with a later install on the same device. Further tests check how often a device
 * reports its own install and that the report tells where the player came from. One test needs no
 * backend and works with a recorded answer.
 */
#include "platform/links/deep_link_service.h"

#include "engine/core/engine_test.h"
#include "engine/device/links.h"
#include "metagame/online_platform.h"
#include "platform/analytics/platform_singular.h"
#include "platform/api/recording_networking.h"
#include "platform/device/platform_device_info.h"
#include "platform/http/platform_networking.h"

struct Invite {
  std::string Token;
};
FIELDS(Invite, {"token", &R::Token})

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

struct DeepLinksTest : metagame::OnlineTest {
  DeepLinksTest() { StartBackend(); }

  // A device whose player opens links.
  struct Phone {
    explicit Phone(backend::Backend& backend, const std::string& launchLink = {})
        : player(backend),
          links(core::Make<device::Links>(core::Folders::Data() / player.id, launchLink)),
          platform(backend, player, [this](auto& builder) { builder.WithDeepLink(links.get()); }) {}

    DeepLinkService& Service() const { return *platform->DeepLink; }

    // The order matters: links takes its folder from the player's id, and platform needs both.
    // Destruction runs the other way, so the platform is gone before the links that it holds by a
    // plain pointer.
    OnlinePlayer player;
    std::shared_ptr<device::Links> links;
    OnlinePlatform platform;
  };
};

TEST_F(DeepLinksTest, WhatOnePlayerSendsArrivesAtAnotherOnce) {
  Phone ana(*backend);
  const auto link = Wait(ana.Service().GenerateLink("invite", Invite{"t-1"}));
  ASSERT_TRUE(link.IsSuccessful()) << link.Exception()->what();
  EXPECT_EQ(link.Value().CreatorAccountId, ana.player.id);
  // A link without a lifetime of its own lasts 30 days, which is 30 * 86400 = 2592000 seconds on
  // the backend's clock. The 60 seconds allow for the time that the request takes.
  EXPECT_NEAR(double(link.Value().ExpirationTimestamp),
              double(backend->GetServices().clock.Now() + 30 * 86400), 60);
  const std::string address = link.Value().ShortLink;

  Phone eve(*backend, address);  // Eve's game is started with the link
  std::vector<std::string> got;
  const auto hear = [&](const Invite& invite) { got.push_back(invite.Token); };
  const core::Connection invites = eve.Service().Subscribe<Invite>("invite", hear),
                         gifts = eve.Service().Subscribe<Invite>("gift", hear);
  // The link may have arrived before anybody subscribed.
  ASSERT_TRUE(Until([&] { return eve.Service().GetSessionParameter<Invite>("invite").has_value(); }));
  EXPECT_EQ(eve.Service().GetSessionParameter<Invite>("invite")->Token, "t-1");
  // Depending on when the link arrived, got may already hold "t-1". It is emptied so that the
  // checks below start from a known state.
  got.clear();
  EXPECT_FALSE(eve.Service().GetSessionParameter<Invite>("gift"));

  const std::string shortId = link.Value().ShortId;
  // None of these may be taken for a link of the game: another host, a longer host name, an
  // address without an id and a different scheme. Three of them carry the valid id of "t-1", which
  // would show up in got if they were accepted.
  for (const std::string& foreign :
       {"http://links.elsewhere.localhost/go/" + shortId, "http://eu.links.platform.localhost/go/" + shortId,
        std::string("http://links.platform.localhost/"), std::string("court-fall://") + shortId})
    eve.links->Opened(foreign);
  const auto second = Wait(ana.Service().GenerateLink("invite", Invite{"t-2"}, {.SecondsToExpire = 60}));
  // A slash and a query behind the id don't keep the link from being recognised.
  eve.links->Opened(second.Value().ShortLink + "/?from=chat");
  ASSERT_TRUE(Until([&] { return !got.empty(); }));
  EXPECT_EQ(got, (std::vector<std::string>{"t-2"}));

  eve.platform.Restart();  // new services that remember nothing
  // The links object outlives the restart, so it could hand the new services what it has delivered
  // before. Only "t-3" may be added to got.
  const core::Connection again = eve.Service().Subscribe<Invite>("invite", hear);
  const auto third = Wait(ana.Service().GenerateLink("invite", Invite{"t-3"}));
  eve.links->Opened(third.Value().ShortLink);
  ASSERT_TRUE(Until([&] { return eve.Service().GetSessionParameter<Invite>("invite").has_value(); }));
  EXPECT_EQ(got, (std::vector<std::string>{"t-2", "t-3"}));
}

TEST_F(DeepLinksTest, AnInstallBelongsToTheLastClickOnItsDevice) {
  const Phone phone(*backend);
  const DeepLinkApi api(phone.platform->NetworkClient);
  const Device device = Device::Describe(*phone.platform->DeviceInfo, *phone.platform->TrackingTransparency);
  // Creates a promotion link for the device and then fetches its short address, which plays the
  // part of the click.
  const auto click = [&](const Device& source) {
    const auto link =
        Wait(api.CreateCrossPromoClickLink({.CampaignId = "harborline", .SourceDevice = source}));
    EXPECT_EQ(Wait(http::Send({link.Value().ShortUrl})).status, 200);
    return link.Value().Id;
  };
  const auto install = [&](const Device& target, const std::string& id) {
    return Wait(
               api.CreateInstallEvent(
                   {.TenantId = "harborline:production", .Device = target, .InstallInfo = {.InstallId = id}}))
        .Value();
  };
  click(device);
  // Both clicks come from the same device. The install below has to be credited to this later one.
  const std::string last = click(device);
  const InstallEvent installed = install(device, "I-1");
  ASSERT_TRUE(installed.SourceCrossPromoClickLink);
  EXPECT_EQ(installed.SourceCrossPromoClickLink->Id, last);
  EXPECT_EQ(installed.SourceCrossPromoClickLink->SourceTenantId, "courtfall:production");
  // The id differs from the first only in its case, and still names the same install.
  EXPECT_EQ(install(device, "i-1").Id, installed.Id);  // repeated, because the answer was lost

  // Devices that hide their advertising id all have the same one, so it identifies nobody.
  const Device unknown{.Platform = "android", .Gaid = "00000000-0000-0000-0000-000000000000"};
  click(unknown);
  EXPECT_FALSE(install(unknown, "i-2").SourceCrossPromoClickLink);
  EXPECT_TRUE(Wait(api.ListInstalls(unknown)).Value().empty());

  // Counts only installs of the promoted game that were traced to a click, so an install reported
  // for the phone's own game is left out.
  const auto attributed = [&] {
    const auto all = Wait(api.ListInstalls(device));
    return std::ranges::count_if(all.Value(), [](const InstallEvent& one) {
      return one.TenantId == "harborline:production" && one.SourceCrossPromoClickLink;
    });
  };
  EXPECT_EQ(attributed(), 1);
  EXPECT_TRUE(Wait(phone.Service().DeleteInstalls()).IsSuccessful());
  EXPECT_EQ(attributed(), 0);
}

TEST_F(DeepLinksTest, AnInstallIsReportedOnceUnlessItIsForced) {
  const Phone phone(*backend);
  int reports = 0;
  const auto count = phone.Service().OnInstallEventSent.Add([&] { ++reports; });
  // The service reports the install by itself after the start. Without this wait, the report
  // counted below could be that one.
  ASSERT_TRUE(Until([&] { return reports == 1; }));
  // Succeeds without sending anything, so the count stays at 1.
  EXPECT_TRUE(Wait(phone.Service().SendInstallEvent()).IsSuccessful());
  EXPECT_EQ(reports, 1);
  EXPECT_TRUE(Wait(phone.Service().SendInstallEvent(true)).IsSuccessful());
  EXPECT_EQ(reports, 2);

  EXPECT_FALSE(phone.Service().Attribution());
  phone.Service().OnAttribution({"adnet-7", "{}", {}});
  EXPECT_EQ(phone.Service().Attribution()->TrackerId, "adnet-7");

  backend.reset();
  // The report is forced, because an unforced one would succeed without using the network, as seen
  // above.
  const auto failed = Wait(phone.Service().SendInstallEvent(true));
  EXPECT_TRUE(std::string_view(failed.Exception()->what()).starts_with("Failed to send install event: "));
}

struct DeepLinkApiTest : core::EngineTest {};

TEST_F(DeepLinkApiTest, AnAcceptedInstallNeedsNoAnswer) {
  const auto networking = std::make_shared<RecordingNetworking>();
  // An answer with status 204 has no content. An install event is accepted all the same and simply
  // has no attribution, whereas a link can't be read from nothing and fails.
  networking->Answer.StatusCode = 204;
  const DeepLinkApi api(networking);
  const auto install = api.CreateInstallEvent({});
  const auto link = api.GetDeepLink("a");
  // Both calls are merely started above. Their results are read after the queue has run.
  core::DispatchQueue::Run();
  ASSERT_TRUE(install.Get().IsSuccessful());
  EXPECT_FALSE(install.Get().Value().Attribution);
  EXPECT_FALSE(link.Get().IsSuccessful());
}

TEST_F(DeepLinksTest, TheServiceLearnsOnceWhereThePlayerCameFrom) {
  // Stored before the device is built, so that its services find it when they start.
  core::Preferences::SetText("Singular_Attribution_RawData", R"({"network":"adnet","campaign_id":"7"})");
  const OnlinePlayer player(*backend);
  OnlinePlatform phone(*backend, player, [](auto& builder) { builder.WithSingular().WithDeepLink(nullptr); });
  // The service remembers what it has sent as parts joined by bars: the network "adnet", the
  // campaign "7" and an empty last part.
  const auto isSent = [] {
    return core::Preferences::GetText("Platform_DeepLinkService_InstallAttributionSent") == "adnet|7|";
  };
  ASSERT_TRUE(Until(isSent));
  const DeepLinkApi api(phone->NetworkClient);
  const auto installs =
      Wait(api.ListInstalls(Device::Describe(*phone->DeviceInfo, *phone->TrackingTransparency)));
  // The attribution has to belong to the one install of this device and must not appear as a
  // second one.
  ASSERT_EQ(installs.Value().size(), 1);
  EXPECT_EQ(installs.Value()[0].AccountId, player.id);
  EXPECT_EQ(installs.Value()[0].Attribution->TrackerCampaignId, "7");
}

}  // namespace
}  // namespace platform
