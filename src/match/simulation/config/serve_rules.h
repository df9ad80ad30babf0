#pragma once

#include "engine/core/random.h"
#include "match/model/team.h"
#include "match/simulation/config/court_sides.h"

// Who serves the next point, from which side, and on which half each team plays, according to the score so
// far. Every rule has its own random generator, so client and server agree whatever else is drawn in between.

namespace match {

struct ServingPlayer {
  int16_t Id = 0;
  match::Team Team = match::Team::None;
};

class IServeRule {
 public:
  virtual ~IServeRule() = default;
  // Remembers the score it was last asked with: ask at least once after every point.
  virtual int16_t GetServer(int32_t scoreTeamA, int32_t scoreTeamB) = 0;
  virtual Team GetServerTeam(int32_t scoreTeamA, int32_t scoreTeamB) = 0;
  virtual std::unique_ptr<IServeRule> Copy() const = 0;
};

class IServeSideRule {
 public:
  virtual ~IServeSideRule() = default;
  virtual CourtSide GetServeSide(int32_t scoreTeamA, int32_t scoreTeamB) const = 0;
  virtual std::unique_ptr<IServeSideRule> Copy() const = 0;
};

class IHalfCourtSideRule {
 public:
  virtual ~IHalfCourtSideRule() = default;
  virtual HalfCourtSide GetTeamACourtSide() const = 0;
  virtual HalfCourtSide GetTeamBCourtSide() const = 0;
  virtual std::unique_ptr<IHalfCourtSideRule> Copy() const = 0;
};

class FixedServer : public IServeRule {
 public:
  FixedServer(int16_t serverId, Team serverTeam) : _server{serverId, serverTeam} {}
  int16_t GetServer(int32_t, int32_t) override { return _server.Id; }
  Team GetServerTeam(int32_t, int32_t) override { return _server.Team; }
  std::unique_ptr<IServeRule> Copy() const override { return std::make_unique<FixedServer>(*this); }

 private:
  ServingPlayer _server;
};

// The last player in the list serves one point, then the serve changes every two points.
class FixedAlternatedServer : public IServeRule {
 public:
  FixedAlternatedServer(int32_t currentCount, int32_t lastScoreA, int32_t lastScoreB,
                        std::vector<ServingPlayer> players);
  int16_t GetServer(int32_t scoreTeamA, int32_t scoreTeamB) override {
    return Next(scoreTeamA, scoreTeamB).Id;
  }
  Team GetServerTeam(int32_t scoreTeamA, int32_t scoreTeamB) override {
    return Next(scoreTeamA, scoreTeamB).Team;
  }
  std::unique_ptr<IServeRule> Copy() const override { return std::make_unique<FixedAlternatedServer>(*this); }

 private:
  const ServingPlayer& Next(int32_t scoreTeamA, int32_t scoreTeamB);

  std::vector<ServingPlayer> _players;
  int32_t _count, _lastScoreA, _lastScoreB;
};

// A FixedAlternatedServer with the players in random order. A copy keeps the order.
class RandomAlternatedServer : public FixedAlternatedServer {
 public:
  RandomAlternatedServer(int32_t seed, int32_t currentCount, int32_t lastScoreA, int32_t lastScoreB,
                         std::vector<ServingPlayer> players);
  std::unique_ptr<IServeRule> Copy() const override {
    return std::make_unique<RandomAlternatedServer>(*this);
  }
};

// Whoever lost the last point serves; the first server is drawn.
class FootballLostPointServer : public IServeRule {
 public:
  FootballLostPointServer(int32_t seed, int32_t lastScoreA, int32_t lastScoreB,
                          std::vector<ServingPlayer> players);
  int16_t GetServer(int32_t scoreTeamA, int32_t scoreTeamB) override {
    return Next(scoreTeamA, scoreTeamB).Id;
  }
  Team GetServerTeam(int32_t scoreTeamA, int32_t scoreTeamB) override {
    return Next(scoreTeamA, scoreTeamB).Team;
  }
  std::unique_ptr<IServeRule> Copy() const override {
    return std::make_unique<FootballLostPointServer>(*this);
  }

 private:
  const ServingPlayer& Next(int32_t scoreTeamA, int32_t scoreTeamB);

  std::vector<ServingPlayer> _players;
  core::SeededRandom _random;
  int32_t _lastScoreA, _lastScoreB;
};

// Deuce court at an even sum of points.
class AdDeuceServeSideRule : public IServeSideRule {
 public:
  CourtSide GetServeSide(int32_t scoreTeamA, int32_t scoreTeamB) const override {
    return (scoreTeamA + scoreTeamB) % 2 == 0 ? CourtSide::DeuceCourt : CourtSide::AdCourt;
  }
  std::unique_ptr<IServeSideRule> Copy() const override { return std::make_unique<AdDeuceServeSideRule>(); }
};

class FixedCourtSideRule : public IHalfCourtSideRule {
 public:
  HalfCourtSide GetTeamACourtSide() const override { return HalfCourtSide::Negative; }
  HalfCourtSide GetTeamBCourtSide() const override { return HalfCourtSide::Positive; }
  std::unique_ptr<IHalfCourtSideRule> Copy() const override { return std::make_unique<FixedCourtSideRule>(); }
};

}  // namespace match
