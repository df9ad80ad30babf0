#include "foundation/tasks/task_converter.h"

#include <gtest/gtest.h>

#include "foundation/tasks/add_cancellation_token.h"

using namespace foundation;
using core::Argument;
using core::Cancelled;
using core::CancelSource;
using core::CompletionSource;
using core::Task;

TEST(TaskConverter, WhateverComesFirstDecides) {
  using Converter = TaskConverter<int, Argument>;
  const auto task = [](const Converter& converter) -> Task<int> { return converter; };
  CancelSource cancel;
  const Converter succeeded(cancel.Token()), failed(cancel.Token()), forced(cancel.Token()),
      open(cancel.Token());
  succeeded.Success(3);
  succeeded.Failure(Argument("late"));
  succeeded.ForceCancel();
  failed.Failure(Argument("no shop"));
  forced.ForceCancel();
  EXPECT_FALSE(task(open).IsEnded());
  cancel.Cancel();
  open.Success(4);
  EXPECT_EQ(task(succeeded).Get(), 3);
  EXPECT_THROW(task(failed).Get(), Argument);
  EXPECT_THROW(task(forced).Get(), Cancelled);
  EXPECT_THROW(task(open).Get(), Cancelled);
  EXPECT_TRUE(task(Converter(cancel.Token())).IsCancelled());

  const TaskConverter<void, Argument> withoutValue{core::CancelToken()};
  withoutValue.Success();
  EXPECT_TRUE(static_cast<Task<>>(withoutValue).IsEnded());
}

TEST(AddCancellationToken, FollowsTheTaskUnlessTheTokenIsFirst) {
  CancelSource cancel, unused;
  CompletionSource<std::unique_ptr<int>> value;
  CompletionSource<> failing, endless;
  const auto follow = [&](const auto& source, const CancelSource& with) {
    return AddCancellationToken::WithCancellationToken(source.GetTask(), with.Token());
  };
  auto follows = follow(value, unused);
  auto fails = follow(failing, unused), stops = follow(endless, cancel);
  value.Complete(std::make_unique<int>(5));
  failing.Fail(Argument("gone"));
  EXPECT_EQ(*follows.Get(), 5);
  EXPECT_THROW(fails.Get(), Argument);
  EXPECT_FALSE(stops.IsEnded());
  cancel.Cancel();
  EXPECT_TRUE(stops.IsCancelled());
  EXPECT_FALSE(endless.GetTask().IsEnded());

  int started = 0;
  const std::function<Task<int>()> start = [&] { return Task<int>::Completed(++started); };
  const auto lazy = AddCancellationToken::WithCancellationToken(start, unused.Token());
  EXPECT_EQ(started, 0);
  EXPECT_EQ(lazy().Get(), 1);

  EXPECT_FALSE(TokenLinkUtils::IsCancellationRequested({}));
  EXPECT_FALSE(TokenLinkUtils::IsCancellationRequested({unused.Token(), core::CancelToken()}));
  EXPECT_TRUE(TokenLinkUtils::IsCancellationRequested({unused.Token(), cancel.Token()}));
}
