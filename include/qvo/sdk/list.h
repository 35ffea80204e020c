#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace QVOSDK {

/// A list that the library fills and the application reads. Most applications use QvoListImpl, but a class of
/// your own works, too.
template <class T>
class QvoList {
public:
    virtual ~QvoList() = default;
    virtual uint32_t size() const = 0;
    /// Copies the element at this index. Returns false if there is none.
    virtual bool get(uint32_t index, T* out) const = 0;
    virtual void push_back(const T* item) = 0;
    virtual void clear() = 0;
    /// Adds elements that will not change, so a list may share them instead of copying them.
    virtual void append(std::shared_ptr<const std::vector<T>> items) {
        for (const T& item : *items) push_back(&item);
    }
};

/// Shares the library's elements, and copies them only when the list is changed. Only one thread at a time
/// may use a list.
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

    /// The elements, for loops. They are valid until the list is changed.
    const std::vector<T>& items() const { return shown_ ? *shown_ : own_; }
    auto begin() const { return items().begin(); }
    auto end() const { return items().end(); }
    const T& operator[](uint32_t index) const { return items()[index]; }

private:
    std::vector<T>& Own() {
        if (shown_) own_ = *std::exchange(shown_, nullptr);
        return own_;
    }

    std::shared_ptr<const std::vector<T>> shown_;  // if it is set, it is used instead of own_
    std::vector<T> own_;
};

}  // namespace QVOSDK
