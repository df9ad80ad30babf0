/*
 * Converts login providers to and from text. The alias table serves both directions, so a provider
 * added there is parsed and written alike.
 */
#include "platform/api/provider_type.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"

namespace platform {

// The account service's names for providers, where they differ from the enumerators.
static constexpr std::pair<ProviderType, std::string_view> Aliases[] = {
    {ProviderType::SignInWithApple, "appleid"},
    {ProviderType::GooglePlayGames, "googleplay"},
    {ProviderType::SignInWithGoogle, "googlesignin"},
    {ProviderType::Dummy, "dummyemail"}};

// Aliases are tried first, then numbers, then enumerator names. "appleid", "3" and
// "signinwithapple" all give SignInWithApple, and "42" gives a value without an enumerator.
std::optional<ProviderType> ProviderTypes::From(std::string_view text) {
  for (const auto& [type, alias] : Aliases)
    if (core::EqualsIgnoringCase(text, alias)) return type;
  if (const auto number = core::ParseNumber<int32_t>(text)) return static_cast<ProviderType>(*number);
  return core::ParseIgnoringCase<ProviderType>(text);
}

// A value without a name is written as its number, such as "42", which From can read back.
std::string ProviderTypes::ToDisplayString(ProviderType type) {
  const std::string_view name = core::Name(type);
  return name.empty() ? std::to_string(static_cast<int32_t>(type)) : std::string(name);
}

// Providers without an alias use their display name in lower case: GameCenter becomes
// "gamecenter".
std::string ProviderTypes::ToCanonicalString(ProviderType type) {
  for (const auto& [aliased, alias] : Aliases)
    if (aliased == type) return std::string(alias);
  return core::utf8::ToLower(ToDisplayString(type));
}

}  // namespace platform
