/* Stands for an application's encryption library. */
#include <stdint.h>

struct Frame {
    unsigned char* data;
    uint32_t dataSize;
    uint32_t bufferSize;
};

/* Applied twice, this restores the data: 0x41 becomes 0x1b and then 0x41 again. */
static void Change(struct Frame* frame) {
    for (uint32_t i = 0; i < frame->dataSize; ++i) frame->data[i] ^= 0x5a;
}
void Leave(struct Frame* frame) {
    (void)frame;
}
void Encrypt(struct Frame* frame) {
    Change(frame);
}
void Decrypt(struct Frame* frame) {
    Change(frame);
}
void Shorten(struct Frame* frame) {
    --frame->dataSize;
}
/* Claims one byte more than the buffer holds, such as 17 of 16, but writes nothing. */
void Overflow(struct Frame* frame) {
    frame->dataSize = frame->bufferSize + 1;
}
