/*
 * Turns a script into a queue of command entities for the ball machine systems. AddCommands gets
 * the script's list and makes one entity for each entry, with an order id, a repetition count and,
 * where the entry has one, a velocity. The ids rise by one along the list, so systems that pick
 * the lowest id throw in list order.
 */
#include "modes/practice/ball_machine_commands_factory.h"

#include "match/model/game_context.h"

namespace modes {

namespace {

// Counted down like any other number, but too large to run out in play.
constexpr int32_t kForever = std::numeric_limits<int32_t>::max();

struct Command {
  std::optional<core::Vector3> Velocity;  // none: the machine's minigame control aims
  int32_t Repetitions = kForever;
  int32_t FirstOrderId = 0;  // only read from a script's first command
};

// A block is 2 + 1 + 3 + 2 + 1 + 2 = 11 balls, so ten blocks make 110. The command after them
// repeats forever and keeps the queue from running dry.
std::vector<Command> PointsSequence() {
  std::vector<Command> commands;
  for (int block = 0; block < 10; ++block)
    for (const Command& command :
         {Command{{{1, 4, -24}}, 2}, Command{{{0, 4, -24}}, 1}, Command{{{-1, 4, -24}}, 3},
          Command{{{1, 3, -30}}, 2}, Command{{{2, 3, -30}}, 1}, Command{{{0, 3, -30}}, 2}})
      commands.push_back(command);
  commands.push_back({{{1, 4, -24}}});
  return commands;
}

std::vector<Command> CommandsOf(BallMachineScript script) {
  switch (script) {
    // Repetitions grow from 4 to 24 in steps of two, then come 60 lobs: 214 balls, with no endless
    // command after them.
    case BallMachineScript::Practice:
      // Flat and fast to one side and back, then slower and higher, then lobs.
      return {{{{0, 3, -30}}, 4},   {{{1, 3, -30}}, 6},   {{{2, 3, -30}}, 8},   {{{3, 3, -30}}, 10},
              {{{1, 3, -30}}, 12},  {{{-1, 3, -30}}, 14}, {{{-3, 3, -30}}, 16}, {{{-3, 6, -18}}, 18},
              {{{-1, 6, -18}}, 20}, {{{1, 6, -18}}, 22},  {{{3, 6, -18}}, 24},  {{{0, 9, -15}}, 60}};
    case BallMachineScript::MinigameControl:
    // The inner braces make one default command: no velocity, repeated forever. Plain empty braces
    // would give an empty list, and AddCommands reads the first entry.
    case BallMachineScript::Hard: return {{}};
    case BallMachineScript::EndlessAngular: return {{{{0.75f, 3, -30}}}};
    case BallMachineScript::EndlessStraightLine: return {{{{0, 3, -30}}}};
    case BallMachineScript::StrongStrokes: return {{{{-2, 6, -19}}}};
    case BallMachineScript::Points: return {{{{1, 4, -24}}}};
    case BallMachineScript::PointsSequenced: return PointsSequence();
    case BallMachineScript::BasicSwipeDisplay: return {{{{1.5f, 3, -30}}, 1}};
    // Their order ids make these wait for the scripts before them.
    case BallMachineScript::BasicSwipePlayerTest: return {{{{0, 3, -30}}, kForever, 1}};
    case BallMachineScript::BasicSwipePlayerTestForcePlayerMoveToRightCorner:
      return {{{{5, 3, -30}}, kForever, 2}};
  }
  return {};
}

}  // namespace

void BallMachineCommandsFactory::AddCommands() const {
  const std::vector<Command> commands = CommandsOf(_script);
  int32_t orderId = commands.front().FirstOrderId;
  for (const Command& command : commands) {
    match::GameEntity& entity = _gameContext.CreateEntity();
    entity.AddBallMachineCommand(orderId++);
    // Without this component, aiming and launching fall through to the machine's minigame control.
    if (command.Velocity) entity.AddBallMachineVelocity(*command.Velocity);
    entity.AddBallMachineRepetitions(command.Repetitions);
  }
}

}  // namespace modes
