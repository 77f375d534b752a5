#pragma once

/// Shares work out to copies of this process: the game's rules run on one thread only.
struct Processes
{
    /// The answers of job(0) to job(count - 1). There is none for a job that threw or crashed. With 0 processes there is one for each
    /// core. A terminal shows how far they are.
    template <class Job, class Answer = std::invoke_result_t<Job, int>>
    static std::vector<std::optional<Answer>> Run(int count, int processes, Job job)
    {
        static_assert(std::is_trivially_copyable_v<std::optional<Answer>>, "answers come back as bytes");
        std::vector<std::optional<Answer>> answers(static_cast<size_t>(count));
        Run(count, processes, std::as_writable_bytes(std::span(answers)),
            [&](int number, std::byte* place) { new (place) std::optional<Answer>(job(number)); });
        return answers;
    }

private:
    static void Run(int count, int processes, std::span<std::byte> answers, const std::function<void(int, std::byte*)>& job);
};
