#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace QVOSDK {

/// A list that the library fills and the application reads. An application may pass lists of its own kind;
/// most use QvoListImpl.
template <class T>
class QvoList {
public:
    virtual ~QvoList() = default;
    virtual uint32_t size() const = 0;
    /// Copies the element; false when there is none at this index.
    virtual bool get(uint32_t index, T* out) const = 0;
    virtual void push_back(const T* item) = 0;
    virtual void clear() = 0;
    /// Adds elements that stay as they are. A list that can share them need not copy.
    virtual void append(std::shared_ptr<const std::vector<T>> items) {
        for (const T& item : *items) push_back(&item);
    }
};

/// Shares the elements it was given for as long as anybody looks at them, and copies them only when it is
/// changed. One thread at a time.
template <class T>
class QvoListImpl final : public QvoList<T> {
public:
    QvoListImpl() = default;
    explicit QvoListImpl(std::shared_ptr<const std::vector<T>> items) : shown_(std::move(items)) {}

    uint32_t size() const override { return static_cast<uint32_t>(items().size()); }
    bool get(uint32_t index, T* out) const override {
        if (!out || index >= items().size()) return false;
        *out = items()[index];
        return true;
    }
    void push_back(const T* item) override {
        auto holdsItem = shown_;
        if (item) Own().push_back(*item);
    }
    void clear() override {
        shown_.reset();
        own_.clear();
    }
    void append(std::shared_ptr<const std::vector<T>> added) override {
        if (items().empty()) {
            shown_ = std::move(added);
        } else {
            Own().insert(own_.end(), added->begin(), added->end());
        }
    }

    /// The elements in place, for loops. Valid until the list is changed.
    const std::vector<T>& items() const { return shown_ ? *shown_ : own_; }
    auto begin() const { return items().begin(); }
    auto end() const { return items().end(); }
    const T& operator[](uint32_t index) const { return items()[index]; }

private:
    std::vector<T>& Own() {
        if (shown_) own_ = *std::exchange(shown_, nullptr);
        return own_;
    }

    std::shared_ptr<const std::vector<T>> shown_;  // instead of own_, when set
    std::vector<T> own_;
};

}  // namespace QVOSDK
