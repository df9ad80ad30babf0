#pragma once

namespace match {

// What a running match asks of the screens around it.
class IMatchScreen {
 public:
  virtual ~IMatchScreen() = default;

  // A loading view stays until its requester dismisses it. The match also dismisses the view that was
  // presented for the requester "loading" while the match was built.
  virtual void PresentLoading(std::string_view requester) = 0;
  virtual void DismissLoading(std::string_view requester) = 0;

  // Popups that offer to try the connection again, or only to leave. Once the requester dismisses its loading
  // view, its `retry` is no longer called.
  virtual void PresentConnectionError(std::string_view requester, std::function<void()> retry) = 0;
  virtual void PresentDisconnectedError(std::string_view requester, std::function<void()> leave) = 0;

  virtual void OnMatchEnded() = 0;     // the match's view makes room for the result
  virtual void PresentEndMatch() = 0;  // the screen of the IEndMatchController, over the match
};

}  // namespace match
