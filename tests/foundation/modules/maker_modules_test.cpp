/*
 * Covers three small modules: a monitor that merges parameters into its events, the question for
 * consent, and the documents of a cloud save. The first two keep shared static state, so their
 * tests put back or clear what they replace.
 */
#include "engine/core/engine_test.h"
#include "engine/core/preferences.h"
#include "foundation/metrics/monitor.h"
#include "foundation/modules/cloud_save_documents.h"
#include "foundation/modules/gdpr_helper.h"

using namespace foundation;

namespace {

struct MakerModules : core::EngineTest {};

TEST_F(MakerModules, AMonitorAddsItsOwnParameters) {
  std::string sent;
  const auto before = std::exchange(Monitor::Send, [&](const std::string& event, const auto& parameters) {
    sent = event;
    for (const auto& [name, value] : parameters) sent += " " + name + value;
  });
  // The event's own a2 wins over the monitor's a1, c4 is filled in from the monitor, and d is left
  // out because it is empty.
  Monitor("Analytics", {{"a", "1"}, {"c", "4"}}).LogEvent("start", {{"a", "2"}, {"b", "3"}, {"d", ""}});
  Monitor::Send = before;
  EXPECT_EQ(sent, "Analytics.start a2 b3 c4");
}

TEST_F(MakerModules, EuropeansAreAskedForTheirConsentOnce) {
  using enum GDPRConsentStatus;
  GDPRHelper::SetLibrary(MakeConsentLibrary("US"));
  EXPECT_EQ(GDPRHelper::GetCurrentConsentStatus(), ConsentNotApplicable);
  EXPECT_FALSE(GDPRHelper::ShouldAskForConsent());

  GDPRHelper::SetLibrary(MakeConsentLibrary("PT"));
  GDPRHelper::Initialize();
  EXPECT_TRUE(GDPRHelper::UserIsInGDPRCountry());
  EXPECT_TRUE(GDPRHelper::ShouldAskForConsent());
  std::vector<GDPRConsentStatus> resolved;
  const auto listener =
      GDPRHelper::OnConsentResolvedAction.Add([&](GDPRConsentStatus status) { resolved.push_back(status); });
  GDPRHelper::GrantConsent();
  EXPECT_EQ(resolved, std::vector{ConsentGranted});
  // A new library for the same country stands for a later start. The granted consent is still
  // known, so it does not depend on the library object that was in use when it was given.
  GDPRHelper::SetLibrary(MakeConsentLibrary("PT"));
  EXPECT_FALSE(GDPRHelper::ShouldAskForConsent());
  // The library is static and would otherwise stay for the next test.
  GDPRHelper::SetLibrary(nullptr);
  core::Preferences::Flush();
}

TEST_F(MakerModules, CloudSaveDocumentsKeepTheirData) {
  // The timestamp is too large for 32 bits, so a narrower type on the way to text and back would
  // show.
  const Document<std::vector<int32_t>> scores{"scores", 1234567890123, {3, 1}};
  const json::Value json = json::Parse(json::Write(json::Object({{"document", scores.Write()}})));
  const auto read = ReadGetDocumentResponse<std::vector<int32_t>>(json);
  EXPECT_EQ(read.DocumentId, "scores");
  EXPECT_EQ(read.TimestampInMilliseconds, 1234567890123);
  EXPECT_EQ(read.Data, scores.Data);
  // A public document is readable without an id or a timestamp.
  const json::Value others = json::Parse(R"({"documents": [{"accountId": "me", "data": [7]}]})");
  EXPECT_EQ(ReadGetPublicDocumentResponse<std::vector<int32_t>>(others).at(0).Data.at(0), 7);
}

}  // namespace
