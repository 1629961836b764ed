#include "base/tasks.h"

#include "base/report.h"

#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

namespace {

struct Job {
    std::unique_ptr<Task> task;
    std::exception_ptr error;  // thrown by run()
};

// The threads that run the tasks.
class Workers {
public:
    Workers() {
        for (std::thread& thread : threads_) thread = std::thread([this] { work(); });
    }
    ~Workers() {
        {
            std::lock_guard lock(mutex_);
            ending_ = true;
            waiting_.clear();
        }
        wake_.notify_all();
        for (std::thread& thread : threads_) thread.join();
    }
    void add(Job job) {
        {
            std::lock_guard lock(mutex_);
            waiting_.push_back(std::move(job));
            ++undone_;
        }
        wake_.notify_one();
    }
    std::vector<Job> takeDone() {
        std::lock_guard lock(mutex_);
        return std::exchange(done_, {});
    }
    void stop() {
        {
            std::lock_guard lock(mutex_);
            undone_ -= static_cast<int>(waiting_.size());
            waiting_.clear();
        }
        settle();
    }
    void settle() {
        std::unique_lock lock(mutex_);
        settled_.wait(lock, [this] { return undone_ == 0; });
    }

private:
    // Runs on each thread until the program ends: waits for jobs, and runs them one after the other. The mutex is
    // locked except while a task runs.
    void work() {
        std::unique_lock lock(mutex_);
        for (;;) {
            wake_.wait(lock, [this] { return ending_ || !waiting_.empty(); });
            if (ending_) return;
            Job job = std::move(waiting_.front());
            waiting_.pop_front();
            lock.unlock();
            try {
                job.task->run();
            } catch (...) { job.error = std::current_exception(); }
            lock.lock();
            done_.push_back(std::move(job));
            --undone_;
            if (undone_ == 0) settled_.notify_all();
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_;     // a job is waiting, or the threads shall end
    std::condition_variable settled_;  // no job is waiting or running
    std::deque<Job> waiting_;
    std::vector<Job> done_;
    int undone_ = 0;  // the number of jobs that are waiting or running
    bool ending_ = false;
    std::array<std::thread, 3> threads_;  // phones have at least four cores, and the game itself needs one
};

Workers& workers() {
    static Workers workers;
    return workers;
}

}  // namespace

void Task::start(std::unique_ptr<Task> task) { workers().add({std::move(task), nullptr}); }

void Task::settle() { workers().settle(); }

void Task::stop() { workers().stop(); }

void Task::poll() {
    for (Job& job : workers().takeDone()) {
        guarded("task", [&] {
            if (job.error) std::rethrow_exception(job.error);
        });
        guarded("task", [&] { job.task->finish(); });
    }
}
