#pragma once

namespace metagame {

struct PartyMatchConfig;

// A match that a player was asked to join by a link.
struct PartyMatchInfo {
  std::string MatchCode, ConfigName;
  std::shared_ptr<const metagame::PartyMatchConfig> PartyMatchConfig;  // looked up by ConfigName when joining

  bool IsValid() const { return !MatchCode.empty() && !ConfigName.empty() && PartyMatchConfig; }
  std::string ToString() const { return "MatchCode = " + MatchCode + ", ConfigName = " + ConfigName; }
};

class IPartyMatchRequestHandler {
 public:
  virtual ~IPartyMatchRequestHandler() = default;
  virtual void SetPartyMatchRequest(const PartyMatchInfo& info) = 0;
  virtual std::optional<PartyMatchInfo> ConsumePartyMatchInfo() = 0;
  virtual bool HasPendingPartyMatch() const = 0;
  virtual void Clear() = 0;
};

// Stores the request in the preferences, as the game restarts to join the match.
class PartyMatchRequestHandler final : public IPartyMatchRequestHandler {
 public:
  static constexpr std::string_view partyMatchInfoKey = "PartyMatchInfo";

  void SetPartyMatchRequest(const PartyMatchInfo& info) override;
  std::optional<PartyMatchInfo> ConsumePartyMatchInfo() override;
  bool HasPendingPartyMatch() const override;
  void Clear() override;
};

class NullPartyMatchRequestHandler final : public IPartyMatchRequestHandler {
 public:
  void SetPartyMatchRequest(const PartyMatchInfo&) override {}
  std::optional<PartyMatchInfo> ConsumePartyMatchInfo() override { return std::nullopt; }
  bool HasPendingPartyMatch() const override { return false; }
  void Clear() override {}
};

}  // namespace metagame
