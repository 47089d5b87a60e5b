#pragma once

#include <algorithm>
#include <functional>
#include <string>

#include "engine/Routine.h"

namespace corvane {

/// A job for a loading screen:
///
///   LoadingJob([this](LoadingJob& job) -> engine::Routine {
///     co_await LoadStage();
///     job.SetProgress(0.5f);
///     co_await LoadHeroes();
///   })
class LoadingJob {
 public:
  using OnPerformLoadingJob = std::function<engine::Routine(LoadingJob&)>;

  explicit LoadingJob(OnPerformLoadingJob job) : job_(std::move(job)) {}
  LoadingJob(std::string jobDescription, OnPerformLoadingJob job)
      : job_(std::move(job)), jobDescription_(std::move(jobDescription)) {}

  engine::Routine Perform() { return job_(*this); }
  const std::string& JobDescription() const { return jobDescription_; }

  /// 0 to 1. The job can set it. After the job it is 1.
  float Progress() const { return progress_; }
  void SetProgress(float progress) { progress_ = std::clamp(progress, 0.0f, 1.0f); }

 private:
  OnPerformLoadingJob job_;
  std::string jobDescription_;
  float progress_ = 0;
};

}  // namespace corvane
