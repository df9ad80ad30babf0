#include "foundation/time/trusted_clock.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/application.h"
#include "engine/core/engine_test.h"
#include "foundation/time/time_source.h"
#include "foundation/time/time_span_text.h"

using namespace foundation;
using namespace std::chrono_literals;
using core::DateTime;
using core::TimeSpan;

namespace {

struct FakeSource : ITimeSource {
  std::optional<DateTime> answer;
  int questions = 0;
  void Sync() override { ++questions; }
  std::optional<DateTime> ServerTime() const override { return answer; }
};

struct TrustedTime : core::EngineTest {
  DateTime device = *DateTime::FromDate(2026, 5, 1, 12);
  TimeSpan uptime = 5h;
  std::shared_ptr<FakeSource> ntp = std::make_shared<FakeSource>(), web = std::make_shared<FakeSource>();
  std::unique_ptr<TrustedClock> clock;

  void StartProgram() {
    clock.reset();
    ntp->answer = web->answer = {};
    clock = std::make_unique<TrustedClock>(
        TrustedClock::Keys{"Offset", "Latest", "Boot"}, std::vector<std::shared_ptr<ITimeSource>>{ntp, web},
        TrustedClock::Device{[&] { return device; }, [&] { return uptime; }});
  }
  void Pass(TimeSpan time) {
    device = device + time;
    uptime += time;
    core::Frame::Step();
  }
};

}  // namespace

TEST_F(TrustedTime, StandsStillUntilTheNetworkAnswers) {
  StartProgram();
  const DateTime first = clock->UtcNow();
  EXPECT_EQ(first, device);
  Pass(1h);
  EXPECT_EQ(clock->UtcNow(), first);
  EXPECT_FALSE(clock->Validated());

  web->answer = device + 2h;
  ntp->answer = device + 1h;  // takes precedence over `web`
  Pass(0s);
  EXPECT_TRUE(clock->Validated());
  EXPECT_EQ(clock->UtcNow(), device + 1h);
  EXPECT_EQ(core::Preferences::GetText("Offset"), "01:00:00");
  ntp->answer = device + 9h;  // ignored: the clock hasn't asked
  Pass(11min);
  EXPECT_EQ(clock->UtcNow(), device + 1h);
  EXPECT_EQ(clock->LastValidTime(), clock->UtcNow());
}

TEST_F(TrustedTime, IsRememberedUnlessTheDevicesClockWasMoved) {
  StartProgram();
  ntp->answer = device - 90min;
  Pass(1s);
  ASSERT_TRUE(clock->Validated());

  Pass(1h);
  StartProgram();
  EXPECT_TRUE(clock->Validated());  // even before the network has answered
  EXPECT_EQ(clock->UtcNow(), device - 90min + TimeSpan(-1s));

  const DateTime latest = clock->UtcNow();
  device = device + 24h;  // the player has moved the clock to get a reward early
  StartProgram();
  EXPECT_FALSE(clock->Validated());
  EXPECT_EQ(clock->UtcNow(), latest);
}

TEST_F(TrustedTime, FreezesWhenTheClockWasMovedDuringAPause) {
  StartProgram();
  ntp->answer = device;
  Pass(0s);
  core::Application::SetPaused(true);
  const DateTime latest = clock->UtcNow();
  device = device + 1h;
  core::Application::SetPaused(false);
  EXPECT_FALSE(clock->Validated());
  EXPECT_EQ(clock->UtcNow(), latest);
  EXPECT_EQ(ntp->questions, 1);
  ntp->answer = device;
  core::Application::SetPaused(true);
  core::Application::SetPaused(false);
  Pass(0s);
  EXPECT_TRUE(clock->Validated());
}

TEST(NtpClock, ReadsRepliesAndIgnoresThoseWithoutATime) {
  struct Server {
    int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
    core::Environment::Address address{"127.0.0.1", 0};
    Server() {
      sockaddr_in any{};
      any.sin_family = AF_INET;
      any.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
      socklen_t size = sizeof any;
      bind(socket, reinterpret_cast<sockaddr*>(&any), size);
      getsockname(socket, reinterpret_cast<sockaddr*>(&any), &size);
      address.port = ntohs(any.sin_port);
    }
    ~Server() { close(socket); }
    // Waits for a question, then sends the reply.
    void Answer(std::vector<uint8_t> reply) const {
      std::array<uint8_t, 64> question{};
      sockaddr_in from{};
      socklen_t size = sizeof from;
      EXPECT_EQ(
          recvfrom(socket, question.data(), question.size(), 0, reinterpret_cast<sockaddr*>(&from), &size),
          48);
      EXPECT_EQ(question[0], 0x23);
      sendto(socket, reply.data(), reply.size(), 0, reinterpret_cast<sockaddr*>(&from), size);
    }
  };
  const Server first, second;
  const auto clock = MakeNtpClock({first.address, second.address});
  const auto reply = [](size_t size) {
    std::vector<uint8_t> bytes(size);
    // 2026-05-01 12:00:00.5 since 1900.
    const std::array<uint8_t, 5> stamp{0xED, 0x9F, 0x14, 0x40, 0x80};
    if (size >= 45) std::ranges::copy(stamp, bytes.begin() + 40);
    return bytes;
  };

  clock->Sync();
  second.Answer(reply(47));
  clock->Sync();
  first.Answer(std::vector<uint8_t>(48));
  clock->Sync();
  second.Answer(reply(48));
  while (!clock->ServerTime()) std::this_thread::yield();
  EXPECT_NEAR(double((*clock->ServerTime() - *DateTime::FromDate(2026, 5, 1, 12)).count()) / 1e7, 0.5, 0.4);
}

TEST(TimeSpanText, ReadsWhatItWrites) {
  for (const auto& [span, text] : {std::pair<TimeSpan, std::string>{0s, "00:00:00"},
                                   {26h + 30min, "1.02:30:00"},
                                   {-500ms, "-00:00:00.5000000"},
                                   {TimeSpan(1), "00:00:00.0000001"}}) {
    EXPECT_EQ(ToText(span), text);
    EXPECT_EQ(ParseTimeSpan(text), span) << text;
  }
  EXPECT_EQ(ToText(TimeSpan::min()), "-10675199.02:48:05.4775808");
  for (const char* text :
       {"", "1", "1:2", "24:00:00", "00:60:00", "00:00:00.", "x.00:00:00", "99999999999.00:00:00"})
    EXPECT_FALSE(ParseTimeSpan(text)) << text;
}
