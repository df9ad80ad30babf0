#pragma once

namespace match {

// What a running match asks of the screens around it.
class IMatchScreen {
 public:
  virtual ~IMatchScreen() = default;

  // A loading view stays until its requester dismisses it; the match dismisses also what others presented as
  // "loading".
  virtual void PresentLoading(std::string_view requester) = 0;
  virtual void DismissLoading(std::string_view requester) = 0;

  // Popups that offer to try the connection again, or only to leave. What its requester wanted to try again
  // is forgotten as he dismisses his loading view.
  virtual void PresentConnectionError(std::string_view requester, std::function<void()> retry) = 0;
  virtual void PresentDisconnectedError(std::string_view requester, std::function<void()> leave) = 0;

  virtual void OnMatchEnded() = 0;     // the view of the match makes room
  virtual void PresentEndMatch() = 0;  // the screen of the IEndMatchController, over the match
};

}  // namespace match
