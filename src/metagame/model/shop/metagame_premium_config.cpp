/*
 * Reads the subscription's settings from a JSON document and resolves which store products a
 * player sees. UpdateConfig parses the document into a local struct, adds the top-level products
 * to the test groups as the "default" group and builds a new PremiumPricing from them all. The
 * constructor of PremiumPricing fills each group's gaps, so the SKU getters can dereference their
 * optionals unchecked. The player's group is looked up in the runtime configuration at each call,
 * not stored.
 */
#include "metagame/model/shop/metagame_premium_config.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/fields.h"

namespace metagame {
namespace {

struct Premium {
  bool acquirePremiumEnabled = false;
  int32_t freeTrialDays = 0, freeEntryTicketsAmount = 0, extraDecksQty = 0;
  PremiumPerksConfig perks;
  PremiumPricing::Products products;
  PremiumPricing::Groups productsPerTestGroup;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::PremiumPerksConfig, {"freeEntryEnabled", &R::FreeEntryEnabled},
       {"showBagReroll", &R::ShowBagReroll}, {"showQuestReroll", &R::ShowQuestReroll},
       {"showPremiumQuest", &R::ShowPremiumQuest}, {"bagQueueEnabled", &R::BagQueueEnabled, Optional},
       {"showExtraDeck", &R::ShowExtraDeck}, {"showFasterMaxedOutCooldown", &R::ShowFasterMaxedOutCooldown})
FIELDS(metagame::PremiumPricing::Products, {"weekly", &R::weekly, Optional},
       {"weeklyFreeTrial", &R::weeklyFreeTrial, Optional}, {"monthly", &R::monthly, Optional})
FIELDS(metagame::Premium, {"acquirePremiumEnabled", &R::acquirePremiumEnabled},
       {"freeTrialDays", &R::freeTrialDays}, {"freeEntryTicketsAmount", &R::freeEntryTicketsAmount, Optional},
       {"extraDecksQty", &R::extraDecksQty}, {"perks", &R::perks}, {"products", &R::products},
       {"productsPerTestGroup", &R::productsPerTestGroup})

namespace metagame {

static constexpr std::string_view kDefaultGroup = "default";

PremiumPricing::PremiumPricing(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                               Groups groups)
    : _configuration(std::move(configuration)), _groups(std::move(groups)) {
  // Creates an empty default group if the caller passed none, so that Group() has something to
  // fall back on.
  const Products standard = _groups[std::string(kDefaultGroup)];
  // Afterwards no optional is unset. With a default of only monthly "m", a group of only weekly
  // "w" ends up with "w", an empty free trial and "m".
  for (auto& [name, products] : _groups)
    for (const auto sku : {&Products::weekly, &Products::weeklyFreeTrial, &Products::monthly})
      if (!(products.*sku)) products.*sku = (standard.*sku).value_or("");
}

std::string_view PremiumPricing::Group() const {
  // A group without an entry here counts as the default one, which keeps the lookup in
  // GroupProducts() from failing.
  const std::string& group = _configuration->RemoteConfiguration().Premium.Group;
  return _groups.contains(group) ? std::string_view(group) : kDefaultGroup;
}

std::string_view PremiumPricing::NameKey(std::string_view sku) const {
  // Only the SKUs of the player's own group are compared, so a SKU that just another group uses
  // gives "unknown".
  const Products& products = GroupProducts();
  if (sku == products.monthly) return "monthly";
  if (sku == products.weeklyFreeTrial) return "weeklyFreeTrial";
  return sku == products.weekly ? "weekly" : "unknown";
}

// Pricing is declared before _configuration and so is initialised first: it copies the pointer
// before the move empties the parameter. Swapping the two members would hand Pricing a null
// pointer.
MetagamePremiumConfig::MetagamePremiumConfig(
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
    : Pricing(configuration), _configuration(std::move(configuration)) {}

void MetagamePremiumConfig::UpdateConfig(const json::Value& data) {
  if (data["content"].IsNull()) return;
  // Read in full before any member changes, so a document that fails to read leaves the old
  // settings as they were.
  auto premium = json::Read<Premium>(data["content"], json::Complete, "premium");
  // The top-level products win over a test group that is itself named "default".
  premium.productsPerTestGroup.insert_or_assign(std::string(kDefaultGroup), std::move(premium.products));
  AcquirePremiumEnabled = premium.acquirePremiumEnabled;
  FreeTrialDays = premium.freeTrialDays;
  FreeEntryTicketsPerDay = premium.freeEntryTicketsAmount;
  ExtraDecksQty = premium.extraDecksQty;
  PerksConfig = premium.perks;
  Pricing = PremiumPricing(_configuration, std::move(premium.productsPerTestGroup));
}

// Comes from the remote configuration, independently of AcquirePremiumEnabled, which comes from
// the document.
bool MetagamePremiumConfig::Enabled() const { return _configuration->RemoteConfiguration().Premium.Enabled; }

}  // namespace metagame
