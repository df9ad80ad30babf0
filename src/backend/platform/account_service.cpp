/*
 * Adds the HTTP routes that create an account, log in to one and read one; Accounts does the work
 * and refuses by throwing.
 */
#include "backend/platform/accounts.h"
#include "backend/platform/json_route.h"
#include "backend/platform/platform_services.h"

namespace backend {

void AddAccountService(httplib::Server& server, const SharedPlatform& platform) {
  // The handlers also capture `platform`, which keeps the object behind this reference alive as
  // long as the routes.
  Accounts& accounts = *platform->accounts;
  server.Post("/accounts", JsonRoute([platform, &accounts](const httplib::Request& request) {
                const json::Value wish = BodyOf(request);
                return json::Object({{"account", accounts.Create(wish.At("id").Text(), wish)}});
              }));
  server.Post("/accounts:authenticate", JsonRoute([platform, &accounts](const httplib::Request& request) {
                const json::Value wish = BodyOf(request);
                accounts.Authenticate(wish.At("accountId").Text(), wish);
                return json::Object({{"accountId", wish["accountId"]}});
              }));
  server.Get("/accounts/([^/]+)", JsonRoute([platform, &accounts](const httplib::Request& request) {
               const std::string id = request.matches[1];
               // Comes before Get, so that a stranger gets 401 for a missing account too, not 404.
               accounts.Require(request, id);
               return json::Object({{"account", accounts.Get(id)}});
             }));
}

}  // namespace backend
