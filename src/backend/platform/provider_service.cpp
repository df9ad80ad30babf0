/*
 * Links players of login providers to accounts, finds accounts by such links, removes the links
 * and exchanges codes for the tokens in them. Finding and linking pass through Claimed(), which
 * checks the provider's token before Accounts looks up or changes a link. Both routes and the
 * unlinking one share a lambda for their answers. The exchange needs no account: it only
 * remembers, in memory, which codes it has seen.
 */
#include "backend/controls.h"
#include "backend/platform/accounts.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"
#include "backend/platform/provider_tokens.h"
#include "foundation/security/crypto.h"

namespace backend {

// Returns the provider's user whom the request claims to be. Throws if the token isn't theirs.
static Accounts::ProviderUser Claimed(const Controls& controls, const httplib::Request& request,
                                      const json::Value& claim) {
  // The switch is checked first, so a server that has it off refuses with 403 whatever the claim
  // contains.
  if (!controls.AllowsStandInLogins()) throw HttpRefusal(403, "this server takes no logins of others");
  const std::string userId = claim.At("providerUserId").Text();
  if (!IsTokenOf(userId, claim.At("providerUserToken").Text()))
    throw HttpRefusal(401, "the provider's token is of somebody else");
  // The provider comes from the path, as the first group of the route's pattern, and not from the
  // claim.
  return {claim.At("tenantId").Text(), request.matches[1], userId};
}

void AddProviderService(httplib::Server& server, const SharedPlatform& platform) {
  const std::string linked = "/providers/([^/]+)/accounts";
  Accounts& accounts = *platform->accounts;
  const auto answer = [&accounts](json::Value account) {
    // The id must be read here, before the next line moves `account` away.
    const json::Value providers = accounts.ProvidersOf(account.At("id").Text());
    return json::Object({{"account", std::move(account)}, {"providers", providers}});
  };

  server.Get(linked, JsonRoute([platform, &accounts, answer](const httplib::Request& request) {
               json::Value claim = json::Object();
               // This route gets its claim as query parameters. Put into an object, they can be
               // read by Claimed() like a posted body.
               for (const auto& [name, value] : request.params) claim.Set(name, value);
               const auto id = accounts.FindLinked(Claimed(platform->controls, request, claim));
               if (!id) throw HttpRefusal(404, "no account is linked to this player");
               return answer(accounts.GetWithNewToken(*id));
             }));
  server.Post(linked, JsonRoute([platform, &accounts, answer](const httplib::Request& request) {
                const json::Value claim = BodyOf(request);
                const std::string id = claim.At("accountId").Text();
                // The account is checked here and the provider's user in Claimed(), both before
                // Link() changes anything.
                accounts.Require(request, id);
                accounts.Link(Claimed(platform->controls, request, claim), id);
                return answer(accounts.GetWithNewToken(id));
              }));
  server.Put(linked, JsonRoute([platform, &accounts, answer](const httplib::Request& request) {
               const std::string id = BodyOf(request).At("accountId").Text();
               accounts.Require(request, id);
               accounts.Unlink(request.matches[1], id);
               return answer(accounts.GetWithNewToken(id));
             }));
  server.Get("/accounts/([^/]+)/providers", JsonRoute([platform, &accounts](const httplib::Request& request) {
               accounts.Require(request, request.matches[1]);
               return json::Object({{"providers", accounts.ProvidersOf(request.matches[1])}});
             }));

  // A code contains the tokens that it is exchanged for, and a number that makes it unique. It is valid once.
  struct Used {
    // Requests can run on several threads at once, so the set is touched only under this lock.
    std::mutex mutex;
    std::set<std::array<uint8_t, 32>> codes;  // their hashes
  };
  // The shared pointer keeps the set alive after this function returns and lets copies of the
  // handler use the same set.
  server.Post("/exchange", JsonRoute([used = std::make_shared<Used>()](const httplib::Request& request) {
                const std::string code = BodyOf(request).At("code").Text();
                constexpr size_t longest = 8 << 10;
                if (code.size() > longest) throw core::Argument("no code is so long");
                const json::Value worth = json::Parse(code, "the code");
                // Built before the code is recorded, so a code that lacks a token throws here
                // without being marked as used.
                const json::Value answer = json::Object({{"token", worth.At("token").Text()},
                                                         {"accessToken", worth.At("accessToken").Text()},
                                                         {"metadata", json::Object()}});
                constexpr size_t mostKnown = 100'000;
                const std::lock_guard lock(used->mutex);
                // Forgotten codes do no harm: whoever has one knows the tokens in it.
                if (used->codes.size() >= mostKnown) used->codes.clear();
                // insert() looks up and records in one step, and its `second` is false for a known
                // hash. As the set is emptied at 100,000 hashes, it holds no more than that.
                if (!used->codes.insert(foundation::Sha256(code)).second)
                  throw HttpRefusal(400, "the code was used before");
                return answer;
              }));
}

}  // namespace backend
