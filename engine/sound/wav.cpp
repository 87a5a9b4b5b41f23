/*
 * Builds a WAV file in memory, a 44 byte header and then the samples, and writes it in one piece.
 */
#include "engine/sound/wav.h"

#include <cstring>

#include "engine/data/json.h"
#include "engine/sound/dsp.h"

namespace engine {

void WriteWav(const std::string &path, const std::vector<int16_t> &samples, int channels)
{
	struct Header {
		char riff[4] = {'R', 'I', 'F', 'F'};
		uint32_t size;
		char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
		uint32_t formatSize = 16;
		uint16_t pcm = 1, channels;
		uint32_t rate = dsp::kRate, bytesASecond;
		uint16_t frameSize, bits = 16;
		char data[4] = {'d', 'a', 't', 'a'};
		uint32_t dataSize;
	} header;
	header.channels = uint16_t(channels);
	header.frameSize = uint16_t(channels * 2);
	header.bytesASecond = uint32_t(dsp::kRate * channels * 2);
	header.dataSize = uint32_t(samples.size() * 2);
	// Leaves out the first 8 bytes, the tag and this field itself: 200 samples give 400 bytes of
	// data and a size of 436.
	header.size = header.dataSize + sizeof(header) - 8;
	std::string file(sizeof(header) + header.dataSize, '\0');
	std::memcpy(file.data(), &header, sizeof(header));
	// data() of an empty vector may be null, which memcpy must not get.
	if(!samples.empty())
		std::memcpy(file.data() + sizeof(header), samples.data(), header.dataSize);
	WriteFile(path, file);
}

} // namespace engine
