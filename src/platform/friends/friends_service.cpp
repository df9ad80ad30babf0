/*
 * Talks to the friends web service and handles invite links. The calls for friends, invites and
 * blocks end up in Ask, which waits for authentication, sends the request, and turns the response
 * into a logged Result; Tell wraps it for calls where only success or failure matters. An invite
 * makes a round trip: GenerateInviteLink puts a token from the service into a deep link, and on
 * the receiving side the constructor's subscription hands the token to ClaimInviteToken.
 */
#include "platform/friends/friends_service.h"

#include "engine/device/clipboard.h"
#include "engine/http/url.h"
#include "engine/input/input.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/links/deep_link_service.h"
#include "platform/modules/idempotency_header.h"
#include "platform/service_url.h"

namespace platform {

// One page as the service sends it. ListAllRelationships rearranges it into the public
// Paginated<Relationships>.
struct ListRelationshipsResponse {
  std::vector<Relationships::Friend> friends;
  std::vector<Relationships::Invite> incomingInvites, outgoingInvites;
  std::vector<Relationships::Block> blocks;
  std::string nextCursor;
};

}  // namespace platform

FIELDS(platform::InviteToken, {"token", &R::token})
FIELDS(platform::FriendshipStarted, {"IsFirstTime", &R::IsFirstTime, json::Plain, "firstTime"})
FIELDS(platform::Relationships::Friend, {"AccountId", &R::AccountId, json::Plain, "accountId"},
       {"Since", &R::Since, json::Plain, "since"})
FIELDS(platform::Relationships::Invite, {"AccountId", &R::AccountId, json::Plain, "accountId"})
FIELDS(platform::Relationships::Block, {"AccountId", &R::AccountId, json::Plain, "accountId"},
       {"Since", &R::Since, json::Plain, "since"})
FIELDS(platform::ListRelationshipsResponse, {"friends", &R::friends},
       {"incomingInvites", &R::incomingInvites}, {"outgoingInvites", &R::outgoingInvites},
       {"blocks", &R::blocks}, {"nextCursor", &R::nextCursor})

namespace platform {

// Used both to generate links and to receive them; if the two differed, new links would no longer
// reach ClaimInviteToken.
static constexpr const char* kInviteAction = "friendsinvitetoken";  // fixed, as old links contain it

// Accounts, Logger and DeepLink are used right here and must not be null. The gate is made from
// `_services`, not from the moved parameter, which works because `_services` is declared before
// `_gate`.
FriendsService::FriendsService(Services services, FriendsOptions options)
    : _services(std::move(services)),
      _options(std::move(options)),
      _gate(core::Make<AuthenticationGate>(*_services.Accounts)) {
  _services.Logger->WithPrefix("[Friends]");
  // Picks up an invite that the deep link service already holds; the subscription below takes
  // those that come later. A constructor can't await, so the claim runs on its own and its outcome
  // shows in analytics, the log and OnInviteClaimed.
  if (const auto invite = _services.DeepLink->GetSessionParameter<InviteToken>(kInviteAction))
    ClaimInviteToken(invite->token).Forget();
  _invites = _services.DeepLink->Subscribe<InviteToken>(
      kInviteAction, [this](const InviteToken& invite) { ClaimInviteToken(invite.token).Forget(); });
}

static std::optional<core::Error> FriendsErrorOf(const NetworkResponse& response) {
  // Only 200 without an error counts as success. A 204 becomes "unexpected error: 204", and so
  // does a 200 that carries an error, with its own number.
  if (!response.Error && response.StatusCode == 200) return std::nullopt;
  switch (response.StatusCode) {
    case 400: return core::Error("bad request");
    case 401: return core::Error("unauthorized");
    case 404: return core::Error("not found");
    case 412: return core::Error("precondition failed");
    case 500: return core::Error("internal server error");
    default: return core::Error("unexpected error: " + std::to_string(response.StatusCode));
  }
}

// A coroutine, so path and body are taken by value: they must outlast the caller's expression
// while it is suspended. LogTexts holds bare pointers, so pass string literals.
template <class T>
core::Task<Result<T>> FriendsService::Ask(HTTPMethod method, std::string path, json::Value body,
                                          LogTexts texts) const {
  NetworkRequest request{.Method = method,
                         .Url = ServiceUrl(PlatformServiceHosts().FriendsHost) + "/api/v1" + path};
  // A null body means that none is sent, which also decides about the header below.
  if (!body.IsNull()) request.Body = json::Write(body);
  // Must come before the header is built, so that the account id is read after the gate has opened
  // rather than when the call was made.
  co_await _gate->Opened();
  // Requests without a body get no idempotency header. They may ask for a token, and the service stores its
  // answers to requests with such a header.
  if (request.Body) request.Headers = IdempotencyHeader(_services.Identification->Player.AccountId);
  const auto response = co_await _services.NetworkClient->SendRequestAsync<T>(std::move(request));
  if (const auto error = FriendsErrorOf(response)) {
    _services.Logger->LogError(*error, "Failed to {0}", {texts.Wanted});
    co_return Result<T>::Error(*error);
  }
  _services.Logger->LogInfo("Successfully {0}", {texts.Done});
  co_return Result<T>(response.Data);
}

// Reads the answer as plain JSON and drops it; of Ask's result only success or the error is passed
// on.
core::Task<Result<>> FriendsService::Tell(std::string path, std::string accountId, LogTexts texts) const {
  const json::Value body = json::Object({{"destinationAccountId", accountId}});
  const auto told = co_await Ask<json::Value>(HTTPMethod::Post, std::move(path), body, texts);
  co_return told.IsSuccessful() ? Result<>::Success() : Result<>::Error(told.Exception());
}

// Calls Ask directly instead of Tell, because the caller needs the answer's content.
core::Task<Result<FriendshipStarted>> FriendsService::AcceptRelationshipInvite(std::string accountId) {
  return Ask<FriendshipStarted>(HTTPMethod::Post, "/invites/accept",
                                json::Object({{"destinationAccountId", accountId}}),
                                {"accept relationship invite", "accepted relationship invite"});
}

core::Task<Result<Paginated<Relationships>>> FriendsService::ListAllRelationships(std::string nextCursor) {
  constexpr LogTexts listing{"list all relationships", "listed all relationships"};
  // An empty cursor asks for "/relationships", the first page. Others are encoded, since a
  // character such as "&" would end the parameter early.
  const std::string query = nextCursor.empty() ? "" : "?cursor=" + http::PercentEncoded(nextCursor);
  const auto response = co_await Ask<ListRelationshipsResponse>(HTTPMethod::Get, "/relationships" + query,
                                                                json::Value(), listing);
  if (!response.IsSuccessful()) co_return Result<Paginated<Relationships>>::Error(response.Exception());
  const ListRelationshipsResponse& page = response.Value();
  // The values go in by position, and Relationships declares Outgoing before Incoming. Both lists
  // have the same type, so the compiler wouldn't notice if they were swapped.
  co_return Paginated<Relationships>{{page.friends, page.outgoingInvites, page.incomingInvites, page.blocks},
                                     page.nextCursor};
}

void FriendsService::Report(const char* event) const {
  if (_services.Analytics) _services.Analytics->SendEvent(event);
}

// Ask waits for the gate, so a link opened before the player is authenticated is claimed
// afterwards. The callback gets the result of a failed claim as well.
core::Task<> FriendsService::ClaimInviteToken(std::string token) {
  constexpr LogTexts claiming{"claim invite token", "claimed invite token"};
  const json::Value body = json::Object({{"token", token}});
  const auto started =
      co_await Ask<FriendshipStarted>(HTTPMethod::Post, "/invites/token/claim", body, claiming);
  Report(started.IsSuccessful() ? "friends:LinkClaimed" : "friends:LinkClaimFailed");
  if (_options.OnInviteClaimed) _options.OnInviteClaimed(started);
}

core::Task<Result<std::string>> FriendsService::GenerateInviteLink(bool copyToClipboard) {
  constexpr LogTexts creating{"create invite token", "created invite token"};
  // The null body keeps the idempotency header away, so a repeated call isn't tied to the stored
  // answer of an earlier one.
  const auto token = co_await Ask<InviteToken>(HTTPMethod::Post, "/invites/token", json::Value(), creating);
  if (!token.IsSuccessful()) co_return Result<std::string>::Error(token.Exception());
  const auto link = co_await _services.DeepLink->GenerateLink(kInviteAction, token.Value());
  const std::string& address = link.Value().ShortLink;
  // An empty address is the sign of failure, whether or not the deep link service gave an
  // exception; without one, the message ends after the colon.
  if (address.empty()) {
    const core::Error error("failed to generate invite link: " +
                            std::string(link.Exception() ? link.Exception()->what() : ""));
    _services.Logger->LogError(error, "Failed to generate invite link");
    co_return Result<std::string>::Error(error);
  }
  if (copyToClipboard) {
    // The clipboard is optional. The input system is told of the copied text even when none is
    // set.
    if (_options.Clipboard) _options.Clipboard->SetText(address);
    input::Input::TextCopied(address);
  }
  // Reached only with a usable link; failures above return early and appear in the log, not in
  // analytics.
  Report("friends:LinkGenerated");
  _services.Logger->LogInfo("Successfully created new invite link");
  co_return address;
}

}  // namespace platform
