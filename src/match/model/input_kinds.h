#pragma once

#include "match/model/components/pre_booster_input_component.h"
#include "match/model/components/pre_emoji_input_component.h"
#include "match/model/components/pre_forfeit_input_component.h"
#include "match/model/components/pre_move_input_component.h"
#include "match/model/components/pre_no_stroke_input_component.h"
#include "match/model/components/pre_receive_ball_input_component.h"
#include "match/model/components/pre_stroke_input_component.h"
#include "match/model/components/pre_throw_input_component.h"
#include "match/model/components/pre_time_to_opponent_strike_input_component.h"
#include "match/model/history_context.h"
#include "match/model/history_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/netcode/messages/input_message_type.h"

namespace match {

// Whether an input counts only in the rally in which it was made, or at any time.
enum class InputScope { Rally, Match };

// A kind of player input, with the components that hold one: Input while it is simulated, PreInput on the
// server until it is approved, Record in the history.
template <InputMessageType type>
struct InputKind;

#define INPUT_KIND(type, Name, scope)                                                                    \
  template <>                                                                                            \
  struct InputKind<InputMessageType::type> {                                                             \
    static constexpr InputMessageType Type = InputMessageType::type;                                     \
    static constexpr InputScope Scope = InputScope::scope;                                               \
    static constexpr std::string_view ComponentName = #Name;                                             \
    using Component = Name##Component;                                                                   \
    using PreComponent = Pre##Name##Component;                                                           \
    static constexpr ecs::Holding<InputEntity> Input = InputMatcher::Name;                               \
    static constexpr ecs::Holding<InputEntity> PreInput = InputMatcher::Pre##Name;                       \
    static constexpr ecs::Holding<HistoryEntity> Record = HistoryMatcher::Name;                          \
                                                                                                         \
    static void AddPreInput(InputEntity& entity, const Component& input) { entity.AddPre##Name(input); } \
    static ecs::Group<InputEntity> InputsOf(int32_t owner, InputContext& context) {                      \
      return context.GetEntitiesWith##Name(owner);                                                       \
    }                                                                                                    \
    static ecs::Group<InputEntity> PreInputsOf(int32_t owner, InputContext& context) {                   \
      return context.GetEntitiesWithPre##Name(owner);                                                    \
    }                                                                                                    \
    static ecs::Group<HistoryEntity> RecordsOf(int32_t owner, HistoryContext& context) {                 \
      return context.GetEntitiesWith##Name(owner);                                                       \
    }                                                                                                    \
  };                                                                                                     \
  InputKind<InputMessageType::type> KindOf(const Name##Component&);  // for decltype

INPUT_KIND(BoosterActivationInput, BoosterInput, Rally)
INPUT_KIND(EmojiInput, EmojiInput, Match)
INPUT_KIND(ForfeitInput, ForfeitInput, Match)
INPUT_KIND(StrokeInput, StrokeInput, Rally)
INPUT_KIND(MoveInput, MoveInput, Rally)
INPUT_KIND(ThrowInput, ThrowInput, Rally)
INPUT_KIND(ReceiveBallInput, ReceiveBallInput, Rally)
INPUT_KIND(TimeToOpponentStrikeInput, TimeToOpponentStrikeInput, Rally)
INPUT_KIND(NoStrokeInput, NoStrokeInput, Rally)
#undef INPUT_KIND

inline constexpr size_t kInputKinds = static_cast<size_t>(InputMessageType::InvalidInput);

// Calls action(kind) for each kind, in the order given. Doesn't compile if a kind is missing.
template <InputMessageType... order, class Action>
requires(sizeof...(order) > 0) void ForEachInputKind(const Action& action) {
  static_assert(sizeof...(order) == kInputKinds);
  (action(InputKind<order>()), ...);
}
// The same, in the order in which clients send a step's inputs.
template <class Action>
void ForEachInputKind(const Action& action) {
  using enum InputMessageType;
  ForEachInputKind<EmojiInput, BoosterActivationInput, ForfeitInput, StrokeInput, MoveInput, ThrowInput,
                   ReceiveBallInput, TimeToOpponentStrikeInput, NoStrokeInput>(action);
}

template <class Kind>
using ComponentOf = typename Kind::Component;

// A value for any kind of input. Alternatives are in the order of InputMessageType; the last one means none.
template <template <class Kind> class ValueOf>
using VariantOfInputKinds = decltype([]<size_t... type>(std::index_sequence<type...>) {
  return std::variant<ValueOf<InputKind<static_cast<InputMessageType>(type)>>..., std::monostate>();
}(std::make_index_sequence<kInputKinds>()));

using InputComponent = VariantOfInputKinds<ComponentOf>;

// Returns the groups that `make` creates for the PreInput of each kind, indexed by InputMessageType.
template <class Make>
std::vector<ecs::Group<InputEntity>> GroupsOfPreInputs(const Make& make) {
  return [&]<size_t... type>(std::index_sequence<type...>) {
    return std::vector{make(InputKind<static_cast<InputMessageType>(type)>::PreInput)...};
  }
  (std::make_index_sequence<kInputKinds>());
}

// Matches entities that hold an input of any kind for which `wanted` returns true.
template <class Wanted>
ecs::Matcher<InputEntity> AnyInput(const Wanted& wanted) {
  std::optional<ecs::Matcher<InputEntity>> matcher;
  ForEachInputKind([&](auto kind) {
    if (wanted(kind)) matcher = matcher ? matcher->AndAnyOf(kind.Input) : InputMatcher::AnyOf(kind.Input);
  });
  return matcher.value();
}

// Return the entity's component of this kind. Throw if it has none.
template <class Kind>
const typename Kind::Component& InputIn(const InputEntity& entity, Kind = {}) {
  return *static_cast<const typename Kind::Component*>(entity.Instance(Kind::Input.component));
}
template <class Kind>
const typename Kind::Component& PreInputIn(const InputEntity& entity, Kind = {}) {
  return *static_cast<const typename Kind::PreComponent*>(entity.Instance(Kind::PreInput.component));
}
template <class Kind>
const typename Kind::Component& RecordIn(const HistoryEntity& entity, Kind = {}) {
  return *static_cast<const typename Kind::Component*>(entity.Instance(Kind::Record.component));
}

}  // namespace match
