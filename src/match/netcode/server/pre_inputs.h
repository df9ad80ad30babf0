#pragma once

namespace match {

class InputContext;
class InputEntity;
struct BoosterInputComponent;
struct EmojiInputComponent;
struct ForfeitInputComponent;
struct MoveInputComponent;
struct NoStrokeInputComponent;
struct ReceiveBallInputComponent;
struct StrokeInputComponent;
struct ThrowInputComponent;
struct TimeToOpponentStrikeInputComponent;

// A player's input as the server keeps it until it is approved, whether it has just arrived or comes from a
// replay.
InputEntity& CreatePreInput(InputContext& context, const BoosterInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const EmojiInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const ForfeitInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const MoveInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const NoStrokeInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const ReceiveBallInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const StrokeInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const ThrowInputComponent& input);
InputEntity& CreatePreInput(InputContext& context, const TimeToOpponentStrikeInputComponent& input);

// Takes the player to the tick and tells them their state, without doing anything.
void CreateIdentityInput(InputContext& context, int32_t simulationTick, int32_t ownerId);

}  // namespace match
