#pragma once

namespace metagame {
enum class RewardKind : int32_t;
}

namespace modes {

// What a barrel holds, by its type's id, such as "coins_barrel".
struct BarrelType {
  std::string_view Id;
  std::string_view Icon;   // of what is in it
  std::string_view Paint;  // of its hoops
};
const BarrelType& BarrelTypeOf(std::string_view id);  // unknown ones look like coins
const BarrelType& BarrelTypeOf(metagame::RewardKind kind);

}  // namespace modes
