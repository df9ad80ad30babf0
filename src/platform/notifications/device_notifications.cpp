/*
 * Keeps notifications, channels and the answers about permission in memory and in one JSON file,
 * and delivers what falls due on a thread of its own. The constructor reads the file, settles what
 * fell due in the meantime, applies the tap, saves, and only then starts the thread. The public
 * methods that use the changeable state lock _mutex, and those that change what the file holds
 * save it before they return. The private helpers, apart from Cancel, don't lock: they count on a
 * caller that holds the mutex, or on the thread not running yet.
 */
#include "platform/notifications/device_notifications.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/device/program.h"
#include "foundation/security/crypto.h"

// These strings are the keys in notifications.json, so a renamed key no longer matches what
// earlier runs have saved.
FIELDS(platform::NotificationChannel, {"id", &R::Id}, {"name", &R::Name},
       {"importance", &R::NotificationImportance, json::Optional})
FIELDS(platform::DeviceNotifications::Kept, {"id", &R::Id}, {"channel", &R::Channel}, {"title", &R::Title},
       {"text", &R::Text}, {"style", &R::Style, json::Optional}, {"smallIcon", &R::SmallIcon, json::Optional},
       {"largeIcon", &R::LargeIcon, json::Optional}, {"picture", &R::Picture, json::Optional},
       {"pictureIcon", &R::PictureIcon, json::Optional}, {"pictureTitle", &R::PictureTitle, json::Optional},
       {"pictureDescription", &R::PictureDescription, json::Optional},
       {"pictureSummary", &R::PictureSummary, json::Optional},
       {"showPictureWhenCollapsed", &R::ShowPictureWhenCollapsed, json::Optional},
       {"color", &R::Color, json::Optional}, {"number", &R::Number, json::Optional},
       {"fireTime", &R::FireTime}, {"deliveryTime", &R::DeliveryTime, json::Optional},
       {"repeatInterval", &R::RepeatInterval, json::Optional}, {"timestamp", &R::Timestamp, json::Optional},
       {"usesStopwatch", &R::UsesStopwatch, json::Optional},
       {"autoCancel", &R::ShouldAutoCancel, json::Optional},
       {"showInForeground", &R::ShowInForeground, json::Optional}, {"group", &R::Group, json::Optional},
       {"sortKey", &R::SortKey, json::Optional}, {"groupSummary", &R::GroupSummary, json::Optional},
       {"groupAlertBehaviour", &R::GroupAlertBehaviour, json::Optional},
       {"shown", &R::IsShown, json::Optional}, {"intentData", &R::IntentData, json::Optional})

namespace platform {

// Milliseconds since 1970, the unit of FireTime and DeliveryTime, so they can be compared and
// added without conversion.
static int64_t Now() { return core::DateTime::Now().UnixMilliseconds(); }

// The random token is only a default: Read replaces it if the file holds one, and the Save below
// makes a new one last for later starts.
DeviceNotifications::DeviceNotifications(const std::filesystem::path& folder, int32_t tapped,
                                         std::string program)
    : _file(folder / "notifications.json"),
      _program(std::move(program)),
      _token(core::utf8::ToLower(foundation::RandomHex(16))) {
  try {
    Read();
  } catch (const core::Error& error) {
    logging::Warning("The device's notifications can't be read: {reason}", {error.what()});
  }
  // Settles what fell due while the program was closed. However many repeats were missed, they
  // count as one delivery: with a fire time of 1000, an interval of 3000 and the clock at 5000,
  // the delivery time becomes 1000 and the next fire time 8000.
  std::erase_if(_notifications, [now = Now(), this](Kept& notification) {
    if (!notification.IsPending() || notification.FireTime > now) return false;
    notification.Deliver(notification.FireTime, now);
    // Asked after Deliver, so a one-time notification that may not be shown is dropped, while a
    // repeating one stays for its next turn.
    return !Shows(notification) && !notification.Repeats();
  });
  // Must follow the step above: Tap accepts only what is shown, and a notification that fell due
  // in the meantime is marked as shown there.
  if (tapped) Tap(tapped);
  Save();
  // Comes last because nothing above takes the lock.
  _thread = std::thread([this] { DeliverWhenDue(); });
}

DeviceNotifications::~DeviceNotifications() {
  {
    // Setting the flag under the lock keeps it from falling between the thread's check of it and
    // its wait, where the wake-up would be missed.
    const std::lock_guard lock(_mutex);
    _isEnding = true;
  }
  _changed.notify_all();
  // The mutex is free again by now, which the thread needs to return from its wait. Joining also
  // waits for a listener that is still being called.
  _thread.join();
}

// Reads entry by entry, so one that can't be read costs only itself. A value that is no list gives
// an empty one.
template <class T>
static std::vector<T> ReadEach(const json::Value& list) {
  std::vector<T> read;
  if (!list.IsArray()) return read;
  for (const json::Value& item : list.Items()) try {
      read.push_back(json::Read<T>(item, json::Complete, "notifications.json"));
    } catch (const core::Error& error) {
      logging::Warning("The device forgets {item}: {reason}", {json::Write(item), error.what()});
    }
  return read;
}

void DeviceNotifications::Read() {
  const auto text = core::ReadFile(_file);
  // Without a file, the defaults from the class stay.
  if (!text) return;
  const json::Value kept = json::Parse(*text, _file.string());
  // The first pair sets the element type, so that the others can be plain braces. A value that
  // isn't text leaves the default in place.
  for (const auto& [key, value] :
       {std::pair("permission", &_permission), {"answer", &_answer}, {"token", &_token}})
    if (kept[key].IsText()) *value = kept[key].Text();
  _channels = ReadEach<NotificationChannel>(kept["channels"]);
  _notifications = ReadEach<Kept>(kept["notifications"]);
}

// If the disk is full, only notifications that fall due after the program's end are lost.
void DeviceNotifications::Save() const try {
  core::ReplaceFile(_file, json::Write(json::Object({{"permission", _permission},
                                                     {"answer", _answer},
                                                     {"token", _token},
                                                     {"channels", json::From(_channels)},
                                                     {"notifications", json::From(_notifications)}}),
                                       2));
} catch (const core::Error& error) {
  logging::Error(error, "The device's notifications can't be kept");
}

// `time` is what gets recorded, while `now` is where the next interval starts. The two differ for
// a delivery that is made up for at the start.
void DeviceNotifications::Kept::Deliver(int64_t time, int64_t now) {
  constexpr int64_t longest = 1'000'000'000'000;  // 30 years
  DeliveryTime = time;
  IsShown = true;
  // Counting from `now` puts the next fire time in the future, so missed repeats don't come in a
  // burst. The limit keeps the sum from overflowing if the interval is huge.
  if (Repeats()) FireTime = now + std::min(RepeatInterval, longest);
}

// Looks the channel up at delivery, not at scheduling, so the present settings decide. A channel
// that isn't registered counts as switched off.
bool DeviceNotifications::Shows(const Kept& notification) const {
  const auto channel = std::ranges::find(_channels, notification.Channel, &NotificationChannel::Id);
  return _permission == "granted" && channel != _channels.end() && channel->Enabled();
}

// The pointer leads into _notifications, so adding or erasing entries can make it invalid. Null if
// no entry has this id.
DeviceNotifications::Kept* DeviceNotifications::Find(int32_t id) {
  const auto found = std::ranges::find(_notifications, id, &Kept::Id);
  return found == _notifications.end() ? nullptr : &*found;
}

void DeviceNotifications::Tap(int32_t id) {
  Kept* const notification = Find(id);
  if (!notification || !notification->IsShown) {
    logging::Warning("The device shows no notification {id}", {id});
    return;
  }
  // Copies only the AndroidNotification part, without IsShown, so the launch notification doesn't
  // depend on what becomes of the entry.
  _launching = *notification;
  notification->IsShown = false;
}

// The program that shows the text reads it as mark-up, and also treats backslashes as escapes.
static std::string Escaped(std::string text) {
  // The ampersand must come before the angle brackets, or the ones in "&lt;" would be escaped
  // again. "a<b & c" becomes "a&lt;b &amp; c".
  for (const auto& [character, by] : {std::pair("\\", "\\\\"), {"&", "&amp;"}, {"<", "&lt;"}, {">", "&gt;"}})
    text = core::Replace(text, character, by);
  return text;
}

static void ShowOnDesktop(const std::string& program, const AndroidNotification& notification) {
  std::vector<std::string> command = {program, "--app-name=Rudara"};
  if (!notification.Picture.empty()) command.push_back("--icon=" + notification.Picture);
  // The "--" ends the options, so a title that begins with a dash isn't taken for one. Options
  // must therefore be added before it.
  command.insert(command.end(), {"--", notification.Title, Escaped(notification.Text)});
  // A failed start is only logged: the notification still counts as delivered.
  if (const std::string fault = device::StartProgram(command); !fault.empty())
    logging::Information("The desktop shows no notifications: {reason}", {fault});
}

// Each turn finds the earliest pending notification, then either waits for it or delivers it.
// Several that are due are delivered in successive turns.
void DeviceNotifications::DeliverWhenDue() {
  constexpr int64_t longest = 60'000;  // checks once a minute, as the clock may be changed
  std::unique_lock lock(_mutex);
  while (!_isEnding) {
    const int64_t now = Now();
    // Only fire times before this limit are considered. One due in 5 s makes the wait 5 s; one due
    // in 90 s leaves it at 60 s, after which the search starts again. If nothing is found, `next`
    // stays above `now`, so `due` isn't used while it is the end.
    int64_t next = now + longest;
    auto due = _notifications.end();
    for (auto it = _notifications.begin(); it != _notifications.end(); ++it)
      if (it->IsPending() && it->FireTime < next) next = (due = it)->FireTime;
    if (next > now) {
      // Releases the lock while it waits. Waking early does no harm, as the next turn works
      // everything out anew.
      _changed.wait_for(lock, std::chrono::milliseconds(next - now));
      continue;
    }
    due->Deliver(now, now);
    // A copy, since `due` may be erased below, and other threads may change the list once the lock
    // is released.
    const Kept notification = *due;
    const bool isShown = Shows(notification);
    if (!isShown && !due->Repeats()) _notifications.erase(due);
    Save();
    if (!isShown) continue;
    // Copied under the lock, so Listen can replace the listener while this one is being called.
    const Listener onSent = _onSent;
    // The listener may call methods of this object, which would deadlock if the mutex were still
    // held. Starting the desktop's program doesn't hold up other callers either.
    lock.unlock();
    // ShowInForeground decides only about the desktop: the listener is called either way.
    if (notification.ShowInForeground) ShowOnDesktop(_program, notification);
    if (onSent) onSent(notification);
    lock.lock();
  }
}

void DeviceNotifications::Listen(Listener onSent) {
  const std::lock_guard lock(_mutex);
  _onSent = std::move(onSent);
}

int32_t DeviceNotifications::Schedule(AndroidNotification notification) {
  const std::lock_guard lock(_mutex);
  // Takes the lowest free id from 1001 on, whatever the caller has set: with 1001 and 1003 in use,
  // it gives 1002. An id becomes free again once its entry is erased.
  notification.Id = 1001;
  while (Find(notification.Id)) ++notification.Id;
  _notifications.push_back({std::move(notification)});
  Save();
  // The thread may be waiting for a later notification, or for its full minute, so it must look
  // again.
  _changed.notify_all();
  return _notifications.back().Id;
}

void DeviceNotifications::CancelPending(int32_t id) {
  Cancel([id](const Kept& kept) { return kept.Id == id; });
}

void DeviceNotifications::CancelAllPending() {
  Cancel([](const Kept&) { return true; });
}

// Locks the mutex itself, so callers must not hold it, and `isMeant` must not call methods that
// lock it.
void DeviceNotifications::Cancel(const std::function<bool(const Kept&)>& isMeant) {
  const std::lock_guard lock(_mutex);
  std::erase_if(_notifications, [&](Kept& kept) {
    if (!isMeant(kept) || !kept.IsPending()) return false;
    kept.RepeatInterval = -1;  // if it is shown already, it stays, but doesn't come again
    // Asks again now that the repeats are off. What was never delivered is erased; what is shown,
    // or has a delivery time nobody has asked for, stays.
    return kept.IsPending();
  });
  Save();
}

void DeviceNotifications::CancelAllShown() {
  const std::lock_guard lock(_mutex);
  // Keeps those whose delivery time hasn't been asked for yet.
  std::erase_if(_notifications,
                [](const Kept& kept) { return kept.IsShown && kept.DeliveryTime < 0 && !kept.Repeats(); });
  // Must follow the erasing: a one-time notification that is neither shown nor has a delivery time
  // counts as pending, and would be delivered again.
  for (Kept& kept : _notifications) kept.IsShown = false;
  Save();
}

NotificationStatus DeviceNotifications::Check(int32_t id) {
  const std::lock_guard lock(_mutex);
  const Kept* const found = Find(id);
  if (!found) return NotificationStatus::Unknown;
  // A repeating notification counts as scheduled even after it has been delivered.
  return found->IsPending() ? NotificationStatus::Scheduled : NotificationStatus::Delivered;
}

int64_t DeviceNotifications::PopDeliveryTime(int32_t id) {
  const std::lock_guard lock(_mutex);
  Kept* const found = Find(id);
  if (!found || found->DeliveryTime < 0) return -1;
  // Resets the time as it is taken, so a further call gives -1 until a repeat is delivered.
  const int64_t time = std::exchange(found->DeliveryTime, -1);
  // Nothing is left to ask about such an entry, and if it stayed, it would count as pending again.
  // `found` must not be used after this.
  if (!found->IsShown && !found->Repeats())
    std::erase_if(_notifications, [id](const Kept& kept) { return kept.Id == id; });
  Save();
  return time;
}

std::optional<AndroidNotification> DeviceNotifications::TakeLaunchNotification() {
  const std::lock_guard lock(_mutex);
  return std::exchange(_launching, std::nullopt);
}

std::vector<NotificationChannel> DeviceNotifications::Channels() {
  const std::lock_guard lock(_mutex);
  return _channels;
}

void DeviceNotifications::RegisterChannel(const NotificationChannel& channel) {
  const std::lock_guard lock(_mutex);
  // A known channel takes over only the new name. Its importance stays, so one that the player has
  // switched off isn't switched on by registering it again.
  const auto known = std::ranges::find(_channels, channel.Id, &NotificationChannel::Id);
  if (known == _channels.end())
    _channels.push_back(channel);
  else
    known->Name = channel.Name;
  Save();
}

// Notifications of this channel stay scheduled, but aren't shown when they fall due unless it has
// been registered again by then.
void DeviceNotifications::DeleteChannel(const std::string& id) {
  const std::lock_guard lock(_mutex);
  std::erase_if(_channels, [&](const NotificationChannel& channel) { return channel.Id == id; });
  Save();
}

bool DeviceNotifications::IsPermitted() {
  const std::lock_guard lock(_mutex);
  return _permission == "granted";
}

core::Task<PermissionAnswer> DeviceNotifications::RequestPermission() {
  const std::lock_guard lock(_mutex);
  // Only a grant changes the stored permission. With "denied" and the answer "never", the result
  // is DeniedForever and the file stays as it is.
  if (_permission != "granted" && _answer == "granted") {
    _permission = _answer;
    Save();
  }
  return core::Task<PermissionAnswer>::Completed(_permission == "granted" ? PermissionAnswer::Granted
                                                 : _answer == "never"     ? PermissionAnswer::DeniedForever
                                                                          : PermissionAnswer::Denied);
}

// Only logs where the settings stand. It needs no lock, as _file never changes.
void DeviceNotifications::ShowSettings(const std::string& channel) {
  if (channel.empty())
    logging::Information("Whether notifications are permitted stands in {file}", {_file.string()});
  else
    logging::Information(
        "Whether those of {channel} are shown stands in {file}, as the \"importance\" of this "
        "entry of \"channels\"",
        {channel, _file.string()});
}

core::Task<std::string> DeviceNotifications::UpdateDeviceToken() {
  const std::lock_guard lock(_mutex);
  return core::Task<std::string>::Completed(_token);
}

}  // namespace platform
