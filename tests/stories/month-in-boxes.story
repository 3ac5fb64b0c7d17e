# The same month at a firm that buys and sells by the box: all else that it tells stays as it is by the piece.
boxes CF: 4
play month.story
