#include <vorbis/vorbisenc.h>

#include "content/packer/Score.h"
#include "foundation/Errors.h"

namespace corvane::content {

std::string WriteVorbis(const Recording& recording) {
  constexpr float quality = 0.4f;
  std::string file;
  vorbis_info info;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, 2, Recording::rate, quality) != 0) throw Error("Cannot write Ogg Vorbis");
  vorbis_dsp_state state;
  vorbis_block block;
  vorbis_comment comment;
  ogg_stream_state stream;
  vorbis_comment_init(&comment);
  vorbis_analysis_init(&state, &info);
  vorbis_block_init(&state, &block);
  ogg_stream_init(&stream, 1);

  ogg_page page;
  const auto add = [&] {
    file.append(reinterpret_cast<const char*>(page.header), static_cast<std::size_t>(page.header_len));
    file.append(reinterpret_cast<const char*>(page.body), static_cast<std::size_t>(page.body_len));
  };
  ogg_packet headers[3];
  vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
  for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
  while (ogg_stream_flush(&stream, &page)) add();

  for (std::size_t done = 0, count = 1; count > 0; done += count) {
    count = std::min<std::size_t>(4096, recording.left.size() - done);
    float** const ears = vorbis_analysis_buffer(&state, 4096);
    std::copy_n(recording.left.data() + done, count, ears[0]);
    std::copy_n(recording.right.data() + done, count, ears[1]);
    vorbis_analysis_wrote(&state, static_cast<int>(count));  // 0 marks the end
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page)) add();
      }
    }
  }
  while (ogg_stream_flush(&stream, &page)) add();

  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return file;
}

}  // namespace corvane::content
