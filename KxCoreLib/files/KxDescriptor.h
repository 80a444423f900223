#pragma once

#include <string>
#include <unistd.h>
#include <utility>

// Owns an open file or folder; -1 for none.
class KxDescriptor
{
public:
    explicit KxDescriptor(int nDescriptor = -1) : m_nDescriptor(nDescriptor) {}
    KxDescriptor(KxDescriptor&& other) noexcept : m_nDescriptor(std::exchange(other.m_nDescriptor, -1)) {}
    KxDescriptor& operator=(KxDescriptor&& other) noexcept
    {
        std::swap(m_nDescriptor, other.m_nDescriptor);
        return *this;
    }
    ~KxDescriptor() { Close(); }

    operator int() const { return m_nDescriptor; }
    // False when data that was written before did not arrive, which some disks tell only here.
    bool Close() { return m_nDescriptor == -1 || close(std::exchange(m_nDescriptor, -1)) == 0; }

private:
    int m_nDescriptor;
};

// A name by which this process opens the same file again, whatever has the file's own name by then.
inline std::string GetDescriptorPath(int nDescriptor)
{
    return "/proc/self/fd/" + std::to_string(nDescriptor);
}
