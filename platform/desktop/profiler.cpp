#include "platform/desktop/profiler.h"

#include <dlfcn.h>
#include <fmt/format.h>
#include <link.h>
#include <malloc.h>
#include <signal.h>
#include <sys/time.h>
#include <ucontext.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <map>

namespace {
constexpr size_t mostSamples = 1'000'000;

// The signal comes at any moment and in any thread: it only writes an address into what is there already.
std::vector<uintptr_t> samples;
std::atomic<size_t> sampleCount;

void look(int, siginfo_t*, void* context) {
    auto& registers = static_cast<ucontext_t*>(context)->uc_mcontext;
#ifdef __aarch64__
    auto at = uintptr_t(registers.pc);
#else
    auto at = uintptr_t(registers.gregs[REG_RIP]);
#endif
    if (size_t i = sampleCount++; i < samples.size()) samples[i] = at;
}

void setTimer(suseconds_t interval) {
    itimerval timer{{0, interval}, {0, interval}};
    setitimer(ITIMER_PROF, &timer, nullptr);
}

// By address within the program. The tool belongs to the compiler; without it only libraries have names.
std::map<uintptr_t, std::string> ownFunctions() {
    std::map<uintptr_t, std::string> found;
    FILE* list = popen(fmt::format("nm -C --defined-only /proc/{}/exe", getpid()).c_str(), "r");
    if (!list) return found;
    char line[2000];
    while (std::fgets(line, sizeof line, list)) {
        unsigned long address;
        char kind;
        int name = 0;
        if (std::sscanf(line, "%lx %c %n", &address, &kind, &name) == 2 && std::strchr("tTwW", kind))
            found[address] = std::string(line + name, std::strcspn(line + name, "\n"));
    }
    pclose(list);
    return found;
}

class SamplingProfiler : public Profiler {
public:
    ~SamplingProfiler() override { setTimer(0); }

    void start() override {
        samples.assign(mostSamples, 0);
        sampleCount = 0;
        struct sigaction action {};
        action.sa_sigaction = look;
        action.sa_flags = SA_SIGINFO | SA_RESTART;
        sigaction(SIGPROF, &action, nullptr);
        setTimer(1000);
    }

    std::vector<std::string> stop(int most) override {
        setTimer(0);
        size_t all = std::min<size_t>(sampleCount, samples.size());
        auto own = ownFunctions();
        std::map<std::string, int> counts;
        for (size_t i = 0; i < all; ++i) ++counts[nameOf(samples[i], own)];
        std::vector<std::pair<std::string, int>> sorted(counts.begin(), counts.end());
        std::ranges::stable_sort(sorted, std::greater(), &std::pair<std::string, int>::second);
        std::vector<std::string> report;
        for (auto& [name, count] : sorted)
            if (int(report.size()) < most)
                report.push_back(fmt::format("{:.1f} % {}", 100.0 * count / double(all), name));
        return report;
    }

    size_t usedBytes() const override { return mallinfo2().uordblks; }

private:
    static std::string nameOf(uintptr_t address, const std::map<uintptr_t, std::string>& own) {
        Dl_info here{}, there{};
        link_map* program = nullptr;
        dladdr1(reinterpret_cast<void*>(look), &here, reinterpret_cast<void**>(&program), RTLD_DL_LINKMAP);
        if (!dladdr(reinterpret_cast<void*>(address), &there)) return "?";
        if (there.dli_fbase != here.dli_fbase)
            return std::string(there.dli_sname ? there.dli_sname : "?") + " in " + there.dli_fname;
        auto next = own.upper_bound(address - program->l_addr);
        return next == own.begin() ? "?" : std::prev(next)->second;
    }
};
}  // namespace

std::unique_ptr<Profiler> openProfiler() { return std::make_unique<SamplingProfiler>(); }
