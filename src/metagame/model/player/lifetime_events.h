/*
 * Lets callers record and query small facts by event name behind one interface with three
 * implementations. LifetimeEvents does the storage work and passes event names through the private
 * virtual Wrap before they become keys. MetagameLifetimeEvents overrides just that step to put the
 * player's id in front, so all inherited methods become per player without being repeated.
 * NullLifetimeEvents ignores writes and gives fixed answers.
 */
#pragma once

namespace metagame {

// Small facts that outlast the program and never leave this installation: which popups were shown, which
// hints were seen, when or how often something happened.
class IMetagameLifetimeEvents {
 public:
  using Names = std::vector<std::string>;

  virtual ~IMetagameLifetimeEvents() = default;
  virtual bool HasSeen(std::string_view eventName) const = 0;
  virtual bool HasSeenAll(const Names& eventNames) const = 0;
  virtual bool HasSeenAny(const Names& eventNames) const = 0;
  // Default arguments follow the static type of the object, not the override that runs.
  // LifetimeEvents therefore repeats the same defaults, and a change here has to be made there
  // too.
  virtual void MarkSeen(std::string_view eventName, bool seen = true) = 0;
  virtual void MarkAllSeen(const Names& eventNames, bool seen = true) = 0;

  // Empty or 0 until they are set.
  virtual std::string GetStringData(std::string_view eventName) const = 0;
  virtual void SetStringData(std::string_view eventName, std::string_view data) = 0;
  virtual int64_t GetLongData(std::string_view eventName) const = 0;
  virtual void SetLongData(std::string_view eventName, int64_t data) = 0;
  virtual void IncrementLongData(std::string_view eventName, int64_t incrementStep = 1) = 0;
  // Not interchangeable with the long methods: LifetimeEvents keeps long data as text, but this as
  // an integer. It shares its entry with MarkSeen, which stores 1 or 0 under the same name.
  virtual int32_t GetIntData(std::string_view eventName) const = 0;
  virtual void SetIntData(std::string_view eventName, int32_t data) = 0;

  // Differs from MarkSeen with false, which keeps an entry holding 0. LifetimeEvents removes the
  // entry itself.
  virtual void ClearEvent(std::string_view eventName) = 0;
};

// Shared by all players of this installation.
class LifetimeEvents : public IMetagameLifetimeEvents {
 public:
  bool HasSeen(std::string_view eventName) const override;
  bool HasSeenAll(const Names& eventNames) const override;
  bool HasSeenAny(const Names& eventNames) const override;
  void MarkSeen(std::string_view eventName, bool seen = true) override;
  void MarkAllSeen(const Names& eventNames, bool seen = true) override;
  std::string GetStringData(std::string_view eventName) const override;
  void SetStringData(std::string_view eventName, std::string_view data) override;
  int64_t GetLongData(std::string_view eventName) const override;
  void SetLongData(std::string_view eventName, int64_t data) override;
  void IncrementLongData(std::string_view eventName, int64_t incrementStep = 1) override;
  int32_t GetIntData(std::string_view eventName) const override;
  void SetIntData(std::string_view eventName, int32_t data) override;
  void ClearEvent(std::string_view eventName) override;

 private:
  // Maps an event name to its storage key. Changing the result for a name cuts existing
  // installations off from what they stored under the old key.
  virtual std::string Wrap(std::string_view eventName) const { return std::string(eventName); }
};

// Separate for each player: calls concern the one who is logged in at that moment.
class MetagameLifetimeEvents final : public LifetimeEvents {
 public:
  // The function must not be empty, because calling an empty std::function throws
  // std::bad_function_call.
  explicit MetagameLifetimeEvents(std::function<std::string()> publicId) : _publicId(std::move(publicId)) {}

 private:
  std::string Wrap(std::string_view eventName) const override;

  // Called anew for each key rather than once at construction, so the same object follows a change
  // of player.
  const std::function<std::string()> _publicId;
};

// Remembers nothing. For tests.
class NullLifetimeEvents final : public IMetagameLifetimeEvents {
 public:
  bool HasSeen(std::string_view) const override { return false; }
  // False even for an empty list, where LifetimeEvents returns true.
  bool HasSeenAll(const Names&) const override { return false; }
  bool HasSeenAny(const Names&) const override { return false; }
  // Has no default for the flag, so the short form of the call works through the interface but not
  // on this type directly.
  void MarkSeen(std::string_view, bool) override {}
  void MarkAllSeen(const Names&, bool) override {}
  std::string GetStringData(std::string_view) const override { return {}; }
  void SetStringData(std::string_view, std::string_view) override {}
  int64_t GetLongData(std::string_view) const override { return 0; }
  void SetLongData(std::string_view, int64_t) override {}
  void IncrementLongData(std::string_view, int64_t) override {}
  int32_t GetIntData(std::string_view) const override { return 0; }
  void SetIntData(std::string_view, int32_t) override {}
  void ClearEvent(std::string_view) override {}
};

}  // namespace metagame
