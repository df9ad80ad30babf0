/*
 * Turns a Replay into the bytes of a file and back. Most parts of the layout are function
 * templates that take either a Writing or a Reading as `io` and pass it the fields in file order,
 * so that one body serves both directions. Inputs are the exception: WriteInputs and ReadInputs
 * must be kept in step by hand. Serialize and Parse call the parts in the same order, and Parse
 * first checks the versions and the hash, because the rest can only be read if the layout matches.
 * Changing the order, width or number of fields changes the file format.
 */
#include "match/netcode/replay/replay_serializer.h"

#include "engine/core/log.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"

namespace match {

namespace {

// The file's layout is defined once, below. Both Writing and Reading follow it: numbers in their own width,
// enumerations as 32 bits, lists after their count.

class Writing {
 public:
  // Lets the templates choose at compile time. When writing, the replay is const, so code that
  // assigns to it must sit behind `if constexpr (Io::kReads)`.
  static constexpr bool kReads = false;
  explicit Writing(INetworkWriter& writer) : _writer(writer) {}

  // The fold over the comma operator handles the fields from left to right, so the order of the
  // arguments is the order in the file.
  template <class... T>
  void operator()(const T&... fields) {
    (wire::WriteField(_writer, fields), ...);
  }
  template <class T>
  void Short(const T& field) {  // stores only 16 bits
    // The value must lie within -32768 to 32767, or a different one is read back.
    _writer.Write(static_cast<int16_t>(field));
  }
  // The caller names the type of the count, since some lists store it in 16 bits and others in 32.
  // The list's size must fit into it.
  template <class Count, class List, class Item>
  void Items(const List& list, Item item) {
    _writer.Write(static_cast<Count>(list.size()));
    for (const auto& one : list) item(one);
  }
  // Reaches an object behind a pointer. Reading's counterpart creates the object first, so that
  // its fields can be filled in place.
  template <class T>
  const T& Part(const std::shared_ptr<T>& part) {
    if (!part) throw core::InvalidOperation("a player without attributes can't be recorded");
    return *part;
  }
  void Bytes(const std::vector<uint8_t>& bytes) { _writer.WriteBytes(bytes); }

 private:
  INetworkWriter& _writer;
};

class Reading {
 public:
  static constexpr bool kReads = true;
  explicit Reading(INetworkReader& reader) : _reader(reader) {}

  template <class... T>
  void operator()(T&... fields) {
    (wire::ReadField(_reader, fields), ...);
  }
  template <class T>
  void Short(T& field) {
    field = static_cast<T>(_reader.ReadInt16());
  }
  template <class Count, class List, class Item>
  void Items(List& list, Item item) {
    Count count;
    wire::ReadField(_reader, count);
    // Elements are appended one at a time as they are read, so the list isn't sized by the count
    // in the file. If `item` throws, the list keeps a partly filled last element.
    for (int32_t left = wire::CheckedCount(count); left > 0; --left) item(list.emplace_back());
  }
  template <class T>
  T& Part(std::shared_ptr<T>& part) {
    part = std::make_shared<T>();
    return *part;
  }
  void Bytes(std::vector<uint8_t>& bytes) {
    const auto read = _reader.ReadBytes();
    bytes.assign(read.begin(), read.end());
  }

 private:
  INetworkReader& _reader;
};

void Physics(auto& io, auto& physics) {
  io(physics.Stamina, physics.MaxShotSpeed, physics.CharacterSpeed, physics.Height, physics.Reach,
     physics.VerticalReachFactor, physics.ForwardSpeedMultiplier, physics.BackwardSpeedMultiplier,
     physics.LeftHanded);
  // The order of this list is part of the format: forehand, backhand, serve, volley, with power
  // before accuracy.
  for (auto* stroke : {&physics.ForehandAttributes, &physics.BackhandAttributes, &physics.ServeAttributes,
                       &physics.VolleyAttributes})
    io(stroke->Power, stroke->Accuracy);
  auto& scores = physics.BallScoreAttributes;
  io(scores.ReceivingAngleScoreConstant, scores.ReceivingInputScoreConstant, scores.ScoreByBallSpeedCurveType,
     scores.ScoreByBallRelativeHeightCurveType, scores.ScoreByBallDistanceCurveType,
     scores.NormalizedScoreByNormalizedHandicapTimeCurveType);
}

void Deck(auto& io, auto& deck) {
  io(deck.MaxRecoverTime, deck.MinRecoverTime, deck.ReceiveTimeSurplusThreshold, deck.ResponseTime,
     deck.UnableToSwing, deck.MaxPenalizedHandicapTime, deck.MaxScoreHandicapScorePenalty,
     deck.MinLongCatchScoreOverride, deck.MaxLongCatchScoreOverride, deck.MinQuickCatchScoreOverride,
     deck.MaxQuickCatchScoreOverride);
}

// Used twice per player: for the string skills, and as the first part of the character skills. A
// field added here therefore appears in both places.
template <class Io>
void Skills(Io& io, auto& skills) {
  io.template Items<int32_t>(skills.Counters, [&](auto& counter) {
    io(counter.Mask, counter.ErrorRadiusMultiplier, counter.chanceActivate, counter.HudCounter,
       counter.ReplacesStringBuff, counter.SuppressedByCatch);
  });
  // These two values are reached through a getter and a setter, so they pass through local
  // variables: writing sends what the getter returned, while reading overwrites it and hands the
  // result to the setter.
  auto quickCatch = skills.QuickCatch.UnableToSwingMultiplier();
  auto longCatch = skills.LongCatch.MaxSpeedBoost();
  io(quickCatch, longCatch);
  if constexpr (Io::kReads) {
    skills.QuickCatch.SetUnableToSwing(std::move(quickCatch));
    skills.LongCatch.SetMaxSpeed(std::move(longCatch));
  }
  io(skills.StaminaBuff.StaminaMultiplier, skills.CriticalBuff.PowerMultiplier,
     skills.CriticalBuff.CriticalChance);
}

template <class Io>
void CharacterSkills(Io& io, auto& skills) {
  Skills(io, skills);
  auto& stamina = skills.StaminaConsumption;
  io(stamina.K, stamina.RelaxedK, stamina.S, stamina.M, stamina.ReceiveK, skills.StaminaFreeze.Duration);
  auto& starting = skills.StartingStrokes;
  io(starting.forehandPowerBuff, starting.servePowerBuff, starting.numberOfStrokesActive,
     starting.chanceActivate);
  io.template Items<int32_t>(skills.RandomBuff.stats, [&](auto& option) {
    auto& buffs = option.buffs;
    io(option.weight, buffs.servePower, buffs.serveAccuracy, buffs.forehandPower, buffs.forehandAccuracy,
       buffs.backhandPower, buffs.backhandAccuracy, buffs.volleyPower, buffs.volleyAccuracy, buffs.stamina,
       buffs.speed);
  });

  // Of the curve, only the time and value of each key are stored. Reading builds it anew from
  // these points with Curve::Linear.
  std::vector<std::pair<float, float>> points;
  for (const core::Curve::Key& key : skills.SpeedHandicapCurve.Curve.Keys())
    points.emplace_back(key.time, key.value);
  io(skills.SpeedHandicapCurve.ActiveSince);
  io.template Items<int32_t>(points, [&](auto& point) { io(point.first, point.second); });
  if constexpr (Io::kReads) skills.SpeedHandicapCurve.Curve = core::Curve::Linear(points);

  auto& spin = skills.Spin;
  io(skills.Lucky.Probability, skills.Lucky.ReconciliationGracePeriod, spin.SpinChance,
     spin.TopspinBounceHeightFactor, spin.TopspinBounceSpeedFactor, spin.TopspinCriticalMultiplier,
     spin.BackspinBounceHeightFactor, spin.BackspinBounceSpeedFactor, spin.BackspinCriticalMultiplier,
     skills.Catch.LongCatch, skills.Catch.QuickCatch);
}

template <class Io>
void Profile(Io& io, auto& profile) {
  io(profile.Id, profile.PlayerId);
  io.Short(profile.Team);
  io(profile.Name, profile.Trophies, profile.MaxTrophies, profile.ProviderUserPicUrl);

  // The three club fields are in the file even if the player has no club; a default club is
  // written then. Reading tells the two cases apart by the name, so a club whose name is empty
  // comes back as no club.
  ClubNameAndBadge club = profile.Club.value_or(ClubNameAndBadge());
  io(club.Name, club.Badge, club.Division);
  if constexpr (Io::kReads)
    if (!club.Name.empty()) profile.Club = std::move(club);

  io.template Items<int16_t>(profile.EquippedItems, [&](auto& item) {
    io(item.Id);
    io.Short(item.Level);
  });
  io(profile.EquippedSkin);
  io.template Items<int16_t>(profile.Boosters, [&](auto& booster) {
    io(booster.BoosterId, booster.InitialAmount, booster.ConsumedAmount);
  });

  // When writing, Part throws if one of these four pointers is null, so a profile without complete
  // attributes can't be serialized.
  auto& attributes = profile.AttributesWrapper;
  Physics(io, io.Part(attributes.Physics));
  Deck(io, io.Part(attributes.DeckDependent));
  Skills(io, io.Part(attributes.StringSkills));
  CharacterSkills(io, io.Part(attributes.CharacterSkills));
  io(profile.SignatureMove.SignatureMoveId, profile.SignatureMove.Level, profile.SwipeAssist.MaxIterations,
     profile.SwipeAssist.ReduceMultiplier, profile.NumberOfMatches);
}

// Who serves first: a named player (1), or one drawn by lot (2).
template <class Io>
void Serve(Io& io, auto& serveType) {
  // When writing, both variables already hold what is to be stored. When reading, they are
  // overwritten, and the code just read decides whether a name follows. Any code but 2 is taken to
  // have one.
  int16_t code = serveType.Server ? 1 : 2;
  std::string server = serveType.Server.value_or("");
  io(code);
  if (code != 2) io(server);
  if constexpr (Io::kReads)
    if (code != 2) serveType.Server = std::move(server);
}

template <class Io>
void Match(Io& io, auto& replay) {
  auto& match = replay.MatchData;
  auto& config = replay.GameplayRemoteConfig;
  io(match.Seed, match.TimeScale, match.MatchId, match.TourId, match.PointsToWinGame, match.MatchType,
     replay.IsBotMatch, match.LocalMatchOnly);
  io(config.MaxTTL, config.FixedDeltaTime, config.GeneralLatencyTolerance, config.ReceiveLatencyTolerance,
     config.MinStrokeTime, config.StrokeTimeTolerance);
  Serve(io, match.ServeType);

  // Writing stores the constant 2. Reading replaces it with the file's count, and another number
  // is refused, because exactly two profiles follow in this layout.
  int16_t profileCount = 2;
  io(profileCount);
  if (profileCount != 2) throw PacketError("a replay of " + std::to_string(profileCount) + " players");
  Profile(io, match.P1);
  Profile(io, match.P2);

  // The multiplier is stored even if the match isn't football, so the fields after it don't depend
  // on the flag. Reading then drops it and leaves FootballGameplay empty.
  bool isFootball = match.FootballGameplay.has_value();
  FootballGameplay football = match.FootballGameplay.value_or(FootballGameplay());
  io(isFootball, football.GoalScoreMultiplier);
  if constexpr (Io::kReads)
    if (isFootball) match.FootballGameplay = football;
}

void WriteInputs(INetworkWriter& writer, const Replay& replay) {
  Writing io(writer);
  io.Items<int32_t>(replay.Inputs, [&](const Replay::Input& input) {
    io(input.tick);
    // The type is the position of the alternative in InputComponent, so the order of its
    // alternatives is part of the file format.
    io.Short(input.message.index());
    std::visit(
        [&]<class Input>(const Input& message) {
          if constexpr (!std::is_same_v<Input, std::monostate>) io(message);
        },
        input.message);
  });
}

// Compares the type with each index in turn: type 2 emplaces alternative 2 and lets it read its
// own fields. The `true` after the comma marks the match, so that || stops there. A type equal to
// none of the indices consumes no more bytes and gives std::monostate.
template <size_t... Index>
InputComponent ReadInput(INetworkReader& reader, int16_t type, std::index_sequence<Index...>) {
  InputComponent input(std::in_place_type<std::monostate>);
  ((type == static_cast<int16_t>(Index) && (input.emplace<Index>().Deserialize(reader), true)) || ...);
  return input;
}

void ReadInputs(INetworkReader& reader, Replay& replay) {
  Reading io(reader);
  io.Items<int32_t>(replay.Inputs, [&](Replay::Input& input) {
    int16_t type;
    io(input.tick, type);
    // The sequence leaves out the last alternative. That one has to be std::monostate, which
    // WriteInputs stores as a type without fields.
    input.message =
        ReadInput(reader, type, std::make_index_sequence<std::variant_size_v<InputComponent> - 1>());
  });
}

template <class Io>
void MessageHistory(Io& io, auto& history) {
  io.template Items<int32_t>(history, [&](auto& received) {
    io(received.tick);
    if constexpr (Io::kReads) {
      // The new message is filled before the entry gets it, whereas writing uses the message that
      // the entry already points to.
      const auto message = std::make_shared<InputMessage>();
      io(*message);
      received.message = message;
    } else {
      io(*received.message);
    }
  });
}

// The data is passed through as plain bytes; ReplaySnapshotCodec defines what is in them and keeps
// them short enough for their size field.
void Snapshots(auto& io, auto& snapshots) {
  io.template Items<int32_t>(snapshots, [&](auto& snapshot) {
    io(snapshot.tick, snapshot.rally);
    io.Bytes(snapshot.data);
  });
}

// The scores and the winner are in the file even if `recorded` is false. Parse then resets them.
void Outcome(auto& io, auto& outcome) {
  io(outcome.recorded, outcome.scoreTeamA, outcome.scoreTeamB, outcome.winner);
}

void InputStates(auto& io, auto& states) {
  io.template Items<int32_t>(states, [&](auto& state) {
    io(state.globalTick);
    io.Short(state.inputType);
    io.Short(state.ownerId);
    // The list of players has a count of 16 bits, unlike the list of states around it, which has
    // one of 32.
    io.template Items<int16_t>(state.players, [&](auto& player) {
      io.Short(player.id);
      io(player.tick, player.x, player.z);
    });
    io(state.ballTick, state.ball, state.ballInPlay);
  });
}

void Resyncs(auto& io, auto& resyncs) {
  io.template Items<int32_t>(resyncs, [&](auto& resync) { io(resync.tick, resync.playerId); });
}

// Throws if a timing is out of range. All are in seconds, except the time scale; none exceeds an hour.
void CheckTimings(const Replay& replay) {
  const GameplayRemoteConfig& config = replay.GameplayRemoteConfig;
  // Written so that NaN fails too: both of its comparisons are false, so the value isn't within
  // the range.
  const auto areWithin = [](float least, std::initializer_list<float> values) {
    return std::ranges::all_of(values, [&](float value) { return value >= least && value <= 3600; });
  };
  // The first three must be at least 0.001, which rules out zero; the tolerances and the stroke
  // time may be 0. A FixedDeltaTime of 0 is refused, a MinStrokeTime of 0 accepted.
  if (!areWithin(0.001f, {config.MaxTTL, config.FixedDeltaTime, replay.MatchData.TimeScale}) ||
      !areWithin(0, {config.GeneralLatencyTolerance, config.ReceiveLatencyTolerance, config.MinStrokeTime,
                     config.StrokeTimeTolerance}))
    throw PacketError("a replay's timings make no sense");
}

}  // namespace

std::vector<uint8_t> ReplaySerializer::Serialize(const Replay& replay) {
  ByteWriter writer;
  Writing io(writer);
  // The versions and the hash come first, because Parse decides by them whether it can read what
  // follows.
  io(replay.ReplayVersion, replay.GameplayVersion, replay.Hash);
  Match(io, replay);
  WriteInputs(writer, replay);
  MessageHistory(io, replay.MessageHistory);
  Snapshots(io, replay.Snapshots);
  Outcome(io, replay.RecordedOutcome);
  InputStates(io, replay.InputStates);
  Resyncs(io, replay.Resyncs);

  // The file starts with one byte for the ConnectionAPI, ahead of the content. The content itself
  // is encoded by ByteWriter whatever this byte says.
  std::vector<uint8_t> file = {static_cast<uint8_t>(replay.ConnectionAPI)};
  file.insert(file.end(), writer.Bytes().begin(), writer.Bytes().end());
  return file;
}

std::optional<Replay> ReplaySerializer::Parse(std::span<const uint8_t> file,
                                              std::optional<std::string_view> localGameplayConfigHash) {
  if (file.empty()) throw PacketError("a replay without content");
  Replay replay;
  replay.ConnectionAPI = static_cast<match::ConnectionAPI>(file[0]);
  // The cast accepts any byte, so a value that belongs to no enumerator is recognized by its lack
  // of a name.
  if (core::Name(replay.ConnectionAPI).empty())
    throw PacketError("a replay in the unknown encoding " + std::to_string(file[0]));
  ByteReader reader(file.subspan(1));
  Reading io(reader);

  // The oldest versions contain a dot. Their files have no gameplay version, so none is checked.
  io(replay.ReplayVersion);
  const bool isLegacy = replay.ReplayVersion.find('.') != std::string::npos;
  if (isLegacy) {
    replay.GameplayVersion = 0;
  } else {
    io(replay.GameplayVersion);
    // Compared before anything else is read, so that a replay of another gameplay version gives
    // nullopt instead of an error about damaged content.
    if (replay.GameplayVersion != kGameplayVersion) {
      logging::Error(
          "Gameplay version from replay ({replayVersion}) does not match current gameplay version "
          "({currentVersion})",
          {replay.GameplayVersion, kGameplayVersion});
      return std::nullopt;
    }
  }
  io(replay.Hash);
  // This applies to legacy files too. Without a local hash, a replay of any configuration is
  // accepted.
  if (localGameplayConfigHash && *localGameplayConfigHash != replay.Hash) return std::nullopt;
  // Legacy files are exempt, since their version differs from the current one by its form alone.
  // For the others this must come before Match, whose layout belongs to the current version.
  if (!isLegacy && replay.ReplayVersion != kReplayVersion) return std::nullopt;

  Match(io, replay);
  // Checked as soon as the configuration has been read, so a file with impossible timings is
  // refused before its lists are read.
  CheckTimings(replay);
  ReadInputs(reader, replay);
  MessageHistory(io, replay.MessageHistory);

  // Files of older versions lack some or all of the parts below.
  if (!reader.EndOfData()) Snapshots(io, replay.Snapshots);
  if (!reader.EndOfData()) Outcome(io, replay.RecordedOutcome);
  // Drops scores or a winner that came with an outcome marked as not recorded.
  if (!replay.RecordedOutcome.recorded) replay.RecordedOutcome = {};
  // Damage in the parts before this point makes Parse throw. Here it costs only these two lists,
  // and both are cleared, because the one being read may end in a partly filled element. Bytes
  // after the resyncs are ignored.
  try {
    if (!reader.EndOfData()) InputStates(io, replay.InputStates);
    if (!reader.EndOfData()) Resyncs(io, replay.Resyncs);
  } catch (const PacketError&) {  // the match can be shown without them
    replay.InputStates.clear();
    replay.Resyncs.clear();
  }
  return replay;
}

}  // namespace match
