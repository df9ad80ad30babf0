/*
 * Plays customer support as a player meets it: opening the help center, filling in a ticket,
 * sending it to a local backend and finding the way out again. The fixture passes in two hooks,
 * one that builds the window and keeps a pointer to it for inspection, and one that records events
 * as text. Taking the events also empties the record, so each comparison covers what happened
 * since the previous one. The last test checks the form definitions against the English texts
 * instead.
 */
#include "ui/support/customer_support.h"

#include "configuration/remote_configuration.h"
#include "engine/core/environment.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/ui/driver.h"
#include "metagame/online_player.h"
#include "ui/kit/localization/localization.h"
#include "ui/support/support_window.h"
#include "ui/theme/surfaces.h"

namespace support {
namespace {

struct SupportTest : metagame::OnlineTest {
  std::vector<std::string> events;
  // Flattens an event into one line: the prefix is cut off by its length, then the parameters
  // follow as " name=value". A submission thus reads "SUBMIT_TICKET_REQUEST form=13384396719633".
  // The subdomain is left out, so expectations don't depend on the configuration.
  ZendeskSupportProvider::SendEvent sendEvent = [this](const std::string& event, const auto& parameters) {
    std::string text = event.substr(std::string("Qel_CUSTOMER_SUPPORT_").size());
    for (const auto& [name, value] : parameters)
      if (name != "subdomain") text += " " + name + "=" + value;
    events.push_back(text);
  };
  std::shared_ptr<SupportWindow> window;
  // The assignment both stores the window and returns it, so the test and the provider share the
  // same object.
  ZendeskSupportProvider::MakeSdk makeSdk = [this] { return window = core::Make<SupportWindow>(); };

  SupportTest() {
    ui::Localization::Reset();
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~SupportTest() override { ui::Localization::Reset(); }
  std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }
};

using Events = std::vector<std::string>;

TEST_F(SupportTest, APlayerWritesATicket) {
  CustomerSupport support(CustomerSupportConfiguration(), makeSdk, sendEvent);
  int successes = 0;
  const auto listener = support.OnInitializedSuccess.Add([&] { ++successes; });
  support.Initialize();
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(TakeEvents(), (Events{"INITIALIZE_REQUEST", "INITIALIZE_SUCCESS"}));
  support.ShowHelpCenter();

  ui::Driver t;
  t.Step();
  t.Click("HelpCenter/contact");
  EXPECT_FALSE(t.Shown("IdentityReset"));
  // Nothing has been filled in yet, so sending must leave the form open. The events up to here are
  // dropped, because the wait further down counts exactly two new ones.
  t.Click("Support/send");
  EXPECT_TRUE(t.Shown("Support/send"));
  TakeEvents();

  t.Click("category/chosen");
  t.Click("category/option[6]");
  t.Step();
  EXPECT_EQ(t.Read("category/chosen"), "Bug Report");
  t.Click("field[0]/chosen");
  t.Click("field[0]/option[4]");
  t.Click("field[1]/answer");
  t.Type("24/12/26");
  // Each input receives its own name as text, which is why the message is later expected to read
  // "message".
  for (const char* input : {"name", "email", "message"}) {
    t.Click(std::string("content/") + input);
    t.Type(input);
  }
  core::Environment::Set("platform", {"platform.localhost", 1});  // no server listens there
  t.Click("Support/send");
  // The two events are the request and its failure, so the failure is at index 1.
  ASSERT_TRUE(Until([&] { return events.size() == 2; }));
  EXPECT_TRUE(TakeEvents()[1].starts_with("SUBMIT_TICKET_FAILED form=13384396719633 error="));
  StartBackend();
  // The port is known only once the backend runs, so it has to be started before the address is
  // set.
  core::Environment::Set("platform", {"platform.localhost", backend->PlatformPort()});
  const auto controls = core::Folders::Data() / "backend/controls.json";
  // With this setting the backend turns tickets away, which keeps the submission pending while the
  // player goes on typing. The log capture has to exist before the click, or the refusal could be
  // missed.
  core::ReplaceFile(controls, R"({"leastFreeDisk": 1e18})");
  const logging::Capture log;
  t.Click("Support/send");
  t.Click("Support/send");  // sent only once
  ASSERT_TRUE(Until([&] { return log.Contains("it takes no events, tickets"); }));
  t.Click("content/message");
  t.Type(" and more");
  core::ReplaceFile(controls, "{}");  // the window tries again by itself
  ASSERT_TRUE(Until([&] { return events.size() == 2; }));
  EXPECT_EQ(t.Read("content/message"), "message and more") << "what the player has written meanwhile stays";
  // One request and one success, despite two clicks and a refused attempt: neither the second
  // click nor the automatic retry reports a request of its own.
  EXPECT_EQ(TakeEvents(), (Events{"SUBMIT_TICKET_REQUEST form=13384396719633",
                                  "SUBMIT_TICKET_SUCCESS form=13384396719633"}));

  // Each ticket is a line of this file.
  const json::Value ticket = json::ParseFile(core::Folders::Data() / "backend/support_tickets.jsonl");
  // Answers are keyed by field id. A dropdown stores the value of the chosen option, such as
  // "bug_chat", and not the label that the player saw.
  const json::Value& fields = ticket["fields"];
  EXPECT_EQ(fields["13265149769745"].Text(), "bug_chat");
  EXPECT_EQ(fields["13331346209041"].Text(), "24/12/26");
  EXPECT_TRUE(fields.At("13279795529745").IsNull()) << "how often it happens wasn't answered";
  EXPECT_EQ(fields["12709291207185"].Text(), "34.0");
  EXPECT_EQ(fields["12709316592529"].Text(), "0") << "there is no graphics card here";
  // The ticket carries the text as it was when sent, without the " and more" typed while it was
  // pending.
  EXPECT_EQ(ticket["message"].Text(), "message");

  // Next time, the form remembers the player, who may also start over.
  t.Click("Support/close");
  t.Click("HelpCenter/contact");
  ASSERT_TRUE(t.Shown("IdentityReset"));
  // Only the player's identity is remembered; the category is back at its prompt.
  EXPECT_EQ(t.Read("category/chosen"), "Please select the Category of the issue you want to talk about");
  t.Click("IdentityReset/reset");
  EXPECT_FALSE(t.Shown("Support"));
  EXPECT_EQ(window->GetUserName(), "");
}

TEST_F(SupportTest, QuestionsAreAnsweredWhereTheyArise) {
  CustomerSupport support(CustomerSupportConfiguration(), makeSdk, sendEvent);
  support.Initialize();
  const configuration::RemoteConfiguration settings;
  ui::Driver t;
  const std::string league = settings.LeaguePointsConfiguration.FaqSectionId;
  for (const std::string& section : {league, settings.GachaConfiguration.GachaFaqSectionId,
                                     settings.BullseyeFaqSectionId, settings.TournamentFaqSectionId}) {
    // The settings keep section ids as text while the call takes a number, so an id that isn't
    // numeric would throw here.
    support.ShowHelpCenterSection(std::stoll(section));
    t.Step();
    EXPECT_TRUE(t.Shown("HelpCenter/" + section));
    // The league section serves as a probe: it must be hidden while another section is open, and
    // appear again once the help center is opened without one.
    EXPECT_EQ(t.Shown("HelpCenter/" + league), section == league);
  }
  support.ShowHelpCenter();
  t.Step();
  EXPECT_TRUE(t.Shown("HelpCenter/" + league));
}

TEST_F(SupportTest, AnotherCategoryForgetsTheAnswers) {
  ZendeskSupportProvider provider({}, makeSdk, sendEvent);
  provider.Initialize();
  provider.ShowHelpCenter();
  ui::Driver t;
  t.Step();
  t.Click("HelpCenter/contact");
  const auto choose = [&](const char* option) {
    t.Click("category/chosen");
    t.Click(option);
    t.Step();
  };
  choose("category/option[2]");
  EXPECT_EQ(window->Fields().size(), 12u);
  choose("category/option[1]");
  // Had the first category's twelve fields stayed, there would be more than one here.
  EXPECT_EQ(window->Fields().size(), 1u);
}

TEST_F(SupportTest, ACategoryMayExplainItself) {
  const auto sdk = core::Make<SupportWindow>();
  sdk->Initialise({});
  auto& view = ZendeskFormSelectionView::Create(sdk->TicketPanels());
  ZendeskFormSelectionModel model(*sdk, view);
  const std::string lines =
      "Most accounts come back once you sign in with the name that you had on your old device.";
  // The first entry has no message, so nothing is explained until a form is chosen. Only form 1
  // has a link, which decides below whether the link button is shown.
  model.SetFormOptions(
      {{}, {.Id = 1, .Message = lines, .Url = "https://help"}, {.Id = 2, .Message = "Wait."}});
  sdk->OpenHelpCenter({});
  model.EnableForms();
  ui::Driver t;
  t.Step();
  t.Click("HelpCenter/contact");
  EXPECT_FALSE(t.Shown("FormMessage"));
  // Spelling out the first pair fixes the element type, which lets the braces after it convert to
  // the same pair.
  for (const auto& [form, message] : {std::pair(1, lines), {2, "Wait."}}) {
    model.SetFormValue(form);
    t.Step();
    EXPECT_EQ(t.Read("FormMessage"), message);
    ASSERT_EQ(t.Shown("FormMessage/link"), form == 1);
    if (form == 1) {
      EXPECT_GE(t.Find("FormMessage/link").Size().x, ui::theme::LeastTouch);
    }
  }
  // Disabling the forms removes only the choice of category; the ticket itself can still be sent.
  model.DisableForms();
  t.Step();
  EXPECT_FALSE(t.Shown("FormSelection"));
  EXPECT_TRUE(t.Shown("Support/send"));
}

TEST_F(SupportTest, TheBackKeyLeadsOutStepByStep) {
  foundation::KeyInputHandler game;
  int behind = 0;
  // Stands for whatever lies behind the support window. The first press closes the ticket form and
  // the second the help center, with the count still at 0; only the third gets through and makes
  // it 1.
  game.EscapeKeyUp = [&] { ++behind; };
  const core::Connection keys = core::Frame::Add(core::Phase::Dispatch, "game", [&] { game.Update(); });
  CustomerSupport support(CustomerSupportConfiguration(), makeSdk, sendEvent);
  support.Initialize();
  support.ShowHelpCenter();
  ui::Driver t;
  t.Step();
  t.Click("HelpCenter/contact");
  t.Press(input::Key::Back);
  EXPECT_TRUE(!t.Shown("Support") && t.Shown("HelpCenter"));
  t.Press(input::Key::Back);
  EXPECT_FALSE(t.Shown("HelpCenter"));
  EXPECT_EQ(behind, 0);
  t.Press(input::Key::Back);
  EXPECT_EQ(behind, 1);
}

TEST_F(SupportTest, StartsOnceAndSaysWhatWentWrong) {
  logging::Capture log;
  ZendeskSupportProvider broken(
      {}, []() -> std::shared_ptr<ISupportSdk> { throw core::Error("no window"); }, sendEvent);
  // Showing the help center before initializing is reported through two events and doesn't throw.
  broken.ShowHelpCenter();
  EXPECT_EQ(TakeEvents(),
            (Events{"NOT_INITIALIZED", "SHOW_HELP_CENTER_WINDOW_FAILED error=Zendesk sdk not initialized"}));
  broken.Initialize();
  // A failed start still counts as the one attempt: the second call reports ALREADY_INITIALIZED
  // and doesn't build a window again, although Initialized() stays false.
  broken.Initialize();
  EXPECT_EQ(TakeEvents(),
            (Events{"INITIALIZE_REQUEST", "INITIALIZE_FAILED error=no window", "ALREADY_INITIALIZED"}));
  EXPECT_FALSE(broken.Initialized());
  EXPECT_TRUE(log.Contains("\"Failed\""));
  // A missing configuration reaches the caller as an exception, whereas a window that can't be
  // built ends up as an event.
  EXPECT_THROW(CustomerSupport(std::nullopt, makeSdk, sendEvent).Initialize(), core::InvalidOperation);
  EXPECT_FALSE(DefaultCustomerSupport::Initialized());
}

TEST(SupportForms, AllQuestionsHaveTexts) {
  const json::Value texts = json::ParseFile(core::Folders::Content() / "texts/en/support.json");
  const auto forms = LoadSupportForms();
  ASSERT_EQ(forms.size(), 8u);
  EXPECT_EQ(forms[0].Id, -1);
  for (const SupportForm& form : forms) {
    // Labels, messages and descriptions are keys into the texts. Messages and descriptions may be
    // empty, labels may not.
    EXPECT_TRUE(texts.Contains(form.Label));
    EXPECT_TRUE(form.Message.empty() || texts.Contains(form.Message)) << form.Message;
    for (const SupportField& field : form.Fields) {
      EXPECT_TRUE(texts.Contains(field.Label)) << field.Label;
      EXPECT_TRUE(field.Description.empty() || texts.Contains(field.Description));
      // Comparing the two conditions checks both directions: a dropdown without options fails, and
      // so does any other field that has some.
      EXPECT_EQ(field.Type == FieldType::Dropdown, !field.Options.empty()) << field.Label;
      for (const auto& [value, label] : field.Options) EXPECT_TRUE(texts.Contains(label)) << label;
    }
  }
}

}  // namespace
}  // namespace support
